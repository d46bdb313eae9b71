/** A button that stands over the map. */
export function toolButton(id: string, text: string, title = ''): HTMLButtonElement {
  const button = document.createElement('button');
  button.type = 'button';
  button.className = 'glass-control';
  if (id) button.id = id;
  if (title) button.title = title;
  button.textContent = text;
  return button;
}
