/** Kept free above and below the switches, and the least height that they get. Pixels. */
const AROUND = 76;
const LEAST_HEIGHT = 100;
/** Steps of 4 % by which the switches shrink, down to 36 %. */
const STEPS = 16;

/** Makes the switches as large as the window allows, so that all of them are seen at once. */
export function fitPanel(sections: HTMLElement): void {
  const { innerWidth, innerHeight } = window;
  const height = Math.max(LEAST_HEIGHT, innerHeight - AROUND);
  sections.style.setProperty('--columns', innerWidth > innerHeight ? '2' : '1');
  const fits = (zoom: number) => {
    sections.style.zoom = `${zoom}`;
    // These are measured as if there were no zoom.
    const { offsetHeight, offsetWidth, scrollWidth, clientWidth } = sections;
    const left = sections.parentElement?.getBoundingClientRect().left ?? 0;
    const isInside = left + offsetWidth * zoom <= innerWidth;
    return offsetHeight * zoom <= height && isInside && scrollWidth <= clientWidth + 1;
  };
  largestZoom(fits);
}

function largestZoom(fits: (zoom: number) => boolean): number {
  for (let step = 0; step < STEPS; step++) {
    const zoom = 1 - step / 25;
    if (fits(zoom)) return zoom;
  }
  const smallest = 1 - STEPS / 25;
  fits(smallest);
  return smallest;
}
