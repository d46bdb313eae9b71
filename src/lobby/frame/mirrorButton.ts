const NAMES = ['title', 'aria-label', 'aria-pressed'];

/**
 * Gives one button the face of another, also when that changes, and a press of it does `activate`, or presses the other
 * one. Answers what ends it.
 */
export function mirrorButton(
  source: HTMLElement,
  target: HTMLElement,
  activate: () => void = () => source.click(),
): () => void {
  const copyFace = () => {
    target.replaceChildren(...[...source.childNodes].map((node) => node.cloneNode(true)));
    target.toggleAttribute('disabled', source.hasAttribute('disabled'));
    for (const name of NAMES) {
      const value = source.getAttribute(name);
      if (value === null) target.removeAttribute(name);
      else target.setAttribute(name, value);
    }
  };
  const press = () => {
    if (!source.hasAttribute('disabled')) activate();
  };
  const observer = new MutationObserver(copyFace);
  observer.observe(source, {
    childList: true,
    characterData: true,
    subtree: true,
    attributes: true,
    attributeFilter: [...NAMES, 'disabled'],
  });
  target.addEventListener('click', press);
  copyFace();
  return () => {
    observer.disconnect();
    target.removeEventListener('click', press);
  };
}
