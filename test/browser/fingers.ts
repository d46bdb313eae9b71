import type { CDPSession, Page } from 'playwright-core';
import type { Point } from '../../src/records/battleTypes';

export interface Fingers {
  tap(where: string | Point): Promise<void>;
  swipe(from: string | Point, to: Point): Promise<void>;
  /** Holds a control until it can be carried, and carries it by this way. */
  carry(control: string, way: Point): Promise<void>;
}

/** What a hand does on the screen of a phone. Both ends of a tap are sent at once: a busy page must not take it for a long press. */
export async function fingersOn(page: Page): Promise<Fingers> {
  const session = await page.context().newCDPSession(page);
  const at = (where: string | Point) => (typeof where === 'string' ? middleOf(page, where) : where);
  return {
    async tap(where) {
      // A battle that has just begun takes a moment to allow its orders.
      const point = await at(typeof where === 'string' ? `${where}:not(:disabled)` : where);
      await Promise.all([touch(session, 'touchStart', point), touch(session, 'touchEnd')]);
    },
    async swipe(from, to) {
      const start = await at(from);
      const between = { x: (start.x + to.x) / 2, y: (start.y + to.y) / 2 };
      await Promise.all([
        touch(session, 'touchStart', start),
        touch(session, 'touchMove', between),
        touch(session, 'touchMove', to),
      ]);
      await touch(session, 'touchEnd');
    },
    async carry(control, { x, y }) {
      const start = await at(control);
      await touch(session, 'touchStart', start);
      await page.waitForSelector('.button-dragging, .rotation-zone.dragging');
      await touch(session, 'touchMove', { x: start.x + x, y: start.y + y });
      await touch(session, 'touchEnd');
    },
  };
}

function touch(session: CDPSession, type: 'touchStart' | 'touchMove' | 'touchEnd', point?: Point) {
  return session.send('Input.dispatchTouchEvent', { type, touchPoints: point ? [point] : [] });
}

/** Where a control stands, as soon as it is seen. */
export async function middleOf(page: Page, selector: string): Promise<Point> {
  const control = page.locator(selector).first();
  await control.waitFor();
  const box = await control.boundingBox();
  if (!box) throw new Error(`There is no ${selector} to be seen`);
  return { x: box.x + box.width / 2, y: box.y + box.height / 2 };
}

/**
 * The controls that can be seen, but are cut off by the screen, covered by something else or too small for a finger.
 * `panel`: what has just been opened, perhaps over others. `least`: pixels that a press needs; a mouse is content with
 * fewer.
 */
export function hardToPress(page: Page, panel = 'body', least = 40): Promise<string[]> {
  const find = ({ panel, least }: { panel: string; least: number }) => {
    const canScroll = (start: Element) => {
      for (let one = start.parentElement; one; one = one.parentElement) {
        const scrolls = /auto|scroll/.test(getComputedStyle(one).overflowY);
        if (scrolls && one.scrollHeight > one.clientHeight + 1) return true;
      }
      return false;
    };
    /** What is drawn small may take a finger beside it. */
    const takes = (control: Element, x: number, y: number) => {
      const reach = least / 2 - 0.5;
      const around = [
        [x - reach, y],
        [x + reach, y],
        [x, y - reach],
        [x, y + reach],
      ];
      return around.every(([atX, atY]) => control.contains(document.elementFromPoint(atX, atY)));
    };
    const shown = [...document.querySelectorAll(`${panel} button, ${panel} input`)].filter((control) =>
      control.checkVisibility({ visibilityProperty: true, opacityProperty: true }),
    );
    if (shown.length === 0) return [`${panel} shows no controls`];
    return shown.flatMap((control) => {
      // A press on its label is one on a switch.
      const touched = control.matches('input') ? (control.closest('label') ?? control) : control;
      const { left, top, right, bottom, width, height } = touched.getBoundingClientRect();
      const faults: string[] = [];
      const small = Math.min(width, height) < least - 0.5;
      if (small && !takes(touched, left + width / 2, top + height / 2))
        faults.push(`is ${width} × ${height} pixels small`);
      if (!canScroll(control)) {
        const outside = left < -1 || top < -1 || right > innerWidth + 1 || bottom > innerHeight + 1;
        const above = document.elementFromPoint(left + width / 2, top + height / 2);
        if (outside) faults.push('is cut off');
        else if (!above || !touched.contains(above))
          faults.push(`lies under ${above?.id || above?.className}`);
      }
      return faults.map((fault) => `${control.id || control.textContent || control.className} ${fault}`);
    });
  };
  return page.evaluate(find, { panel, least });
}
