/**
 * Marks the cards that are drawn enlarged above their neighbours. Answers how to mark the factions again after
 * another one was selected.
 */
export function expandChoices(factions: HTMLElement, maps: HTMLElement): () => void {
  // The faction card last pointed at, pressed or focused. It is enlarged in addition to the
  // checked one.
  let current: HTMLButtonElement | null = null;
  const markFactions = () => {
    // Looked up on each call, because the dialog replaces the buttons whenever it is reset.
    for (const button of factions.querySelectorAll('button')) {
      const enlarged = button === current || button.getAttribute('aria-checked') === 'true';
      button.classList.toggle('expanded', enlarged && !button.disabled);
    }
  };
  const makeCurrent = (event: Event) => {
    current = buttonOf(event);
    markFactions();
  };
  factions.addEventListener('pointerover', (event) => {
    // Fingers are left to `pointerdown`. Crossing a gap between cards keeps the current one.
    if (event.pointerType === 'mouse' && buttonOf(event)) makeCurrent(event);
  });
  factions.addEventListener('pointerdown', (event) => {
    if (buttonOf(event)) makeCurrent(event);
  });
  factions.addEventListener('focusin', makeCurrent);
  factions.addEventListener('pointerleave', (event) => {
    // A lifted finger also leaves, but the card it pressed is to stay enlarged.
    if (event.pointerType !== 'mouse') return;
    current = null;
    markFactions();
  });

  // With maps, at most one card is enlarged, and the checked one gets no special treatment.
  const markMaps = (expanded: HTMLButtonElement | null) => {
    for (const button of maps.querySelectorAll('button')) {
      button.classList.toggle('expanded', button === expanded);
    }
  };
  maps.addEventListener('pointerover', (event) => markMaps(buttonOf(event)));
  maps.addEventListener('pointerleave', () => markMaps(null));
  return markFactions;
}

function buttonOf(event: Event): HTMLButtonElement | null {
  return event.target instanceof Element ? event.target.closest('button') : null;
}
