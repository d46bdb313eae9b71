/** The element hears the pointer until it goes up, wherever it moves. */
export function capturePointer(element: Element, id: number): void {
  try {
    element.setPointerCapture(id);
  } catch {
    // It is up again already, or was made by a script. What began with it works without the capture.
  }
}
