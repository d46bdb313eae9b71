/** Gives the heading the largest letters that fit into its line. */
export function fitHeading(heading: HTMLElement): void {
  const size = largestSize(window.innerWidth, window.innerHeight);
  // The largest size is set first, so that the width below is measured with it.
  heading.style.fontSize = `${size}px`;
  const line = heading.parentElement;
  if (!line) return;
  const { paddingLeft, paddingRight } = getComputedStyle(line);
  const room = line.clientWidth - Number.parseFloat(paddingLeft) - Number.parseFloat(paddingRight) - 16;
  const width = Math.max(heading.getBoundingClientRect().width, heading.scrollWidth);
  // Width grows with size: 180px letters that take 1200 in a room of 900 become 135px. Rounding
  // down keeps them inside.
  if (width > room) heading.style.fontSize = `${Math.floor((size * room) / width)}px`;
}

function largestSize(width: number, height: number): number {
  if (height < 500) return 90;
  return width <= 560 ? 120 : 180;
}
