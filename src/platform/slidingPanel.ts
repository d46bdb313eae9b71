/** Moves the panels. Who wants no motion sees none. */
export interface SlidingPanel {
  /** With the next picture. */
  follow(panel: HTMLElement, offset: number): void;
  /** Forgets a place that hasn't been drawn yet. */
  hold(): void;
  clear(panel: HTMLElement): void;
  /** px, and ms. */
  slide(panel: HTMLElement, from: number, to: number, duration: number): void;
  stop(): void;
}

const EASING = 'cubic-bezier(.2,.65,.26,1)';

export function slidingPanel(): SlidingPanel {
  const calm = window.matchMedia('(prefers-reduced-motion: reduce)');
  let frame = 0;
  let next = () => {};
  let stopSlide = () => {};

  const place = (panel: HTMLElement, offset: number) => {
    panel.style.transform = shift(offset);
  };
  const stop = () => {
    stopSlide();
    stopSlide = () => {};
  };
  return {
    stop,
    follow(panel, offset) {
      if (calm.matches) return;
      next = () => place(panel, offset);
      frame ||= requestAnimationFrame(() => {
        frame = 0;
        next();
      });
    },
    hold() {
      cancelAnimationFrame(frame);
      frame = 0;
    },
    clear(panel) {
      panel.style.transform = '';
    },
    slide(panel, from, to, duration) {
      stop();
      if (calm.matches || (from === 0 && to === 0)) return;
      if (typeof panel.animate === 'function') {
        const frames = [{ transform: shift(from) }, { transform: shift(to) }];
        const animation = panel.animate(frames, { duration, easing: EASING });
        stopSlide = () => animation.cancel();
      } else {
        stopSlide = transition(panel, from, to, duration);
      }
    },
  };
}

/** Older engines animate only what a style sheet could. */
function transition(panel: HTMLElement, from: number, to: number, duration: number): () => void {
  const { style } = panel;
  const end = () => {
    clearTimeout(timer);
    style.transition = '';
    style.transform = '';
  };
  const timer = setTimeout(end, duration);
  style.transform = shift(from);
  // The browser must have seen where it begins.
  void panel.offsetWidth;
  style.transition = `transform ${duration}ms ease-out`;
  style.transform = shift(to);
  return end;
}

function shift(offset: number): string {
  return `translate3d(${offset}px,0,0)`;
}
