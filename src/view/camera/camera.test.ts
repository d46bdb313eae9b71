/*
 * Drives a real camera through zooming, tapping, turning, dragging and focusing, then checks its
 * fields and its conversions between map and screen points. One builder lays out a viewport and
 * leaves the camera in the overview; a second one builds on it and focuses in 3D. The phone cases
 * rest on a global flag that is read during layout, so it must be set before the camera is built,
 * and it is cleared after each test. Gesture and animation times are passed in as plain numbers,
 * so nothing waits for a clock.
 */
import { afterEach, describe, expect, test } from 'vitest';
import { HEIGHT, WIDTH } from '../../rules/battlefield/battlefieldLayout';
import { heightAt } from '../../rules/battlefield/groundHeight';
import { Camera } from './camera';
import type { CameraPose } from './cameraTypes';

function holdPhone(): void {
  globalThis.OrvaneRiVoMobile = { enabled: true } as typeof OrvaneRiVoMobile;
}

afterEach(() => {
  globalThis.OrvaneRiVoMobile = undefined;
});

function camera(w = 1280, h = 720): Camera {
  const made = new Camera(WIDTH, HEIGHT);
  made.layout({ x: 8, y: 8, w, h });
  return made;
}

/**
 * The explicit projection matters at zoom 1, where a pose without it would fall back to the
 * overview. Zooms below 0.6 are raised to that limit.
 */
function in3D(pose: { zoom: number; pitch: number; yaw: number }): Camera {
  const made = camera();
  made.focus({ x: 2000, y: 1200, ...pose, projection: 'perspective' }, pose.zoom);
  return made;
}

describe('zooming in from the whole map', () => {
  test('stops at 2, enters 3D from above, then leans down by itself', () => {
    const c = camera();
    // The first step beyond 2 is held there. The next one switches to 3D but also keeps zoom 2,
    // not 2.7, so that the change of view brings no jump in scale.
    c.setZoom(3);
    expect(c).toMatchObject({ overview: true, zoom: 2 });
    c.setZoom(2.7);
    expect(c).toMatchObject({ overview: false, zoom: 2, yaw: 0, pitch: 90, entryTilt: true });
    // While entryTilt is set, yaw and pitch follow from the zoom alone: 330 and 55 degrees at zoom
    // 5, 270 and 8 at zoom 12.
    c.setZoom(5);
    expect(c.yaw).toBeCloseTo(330);
    expect(c.pitch).toBeCloseTo(55);
    c.setZoom(12);
    expect(c.yaw).toBeCloseTo(270);
    expect(c.pitch).toBeCloseTo(8);
    // Zooming back out ends the automatic lean, so the pitch stays at 8 instead of rising again.
    c.setZoom(8);
    expect(c).toMatchObject({ entryTilt: false });
    expect(c.pitch).toBeCloseTo(8);
  });

  test('one pinch halts at the stop however far the fingers spread, the next one passes', () => {
    const c = camera();
    for (const zoom of [1.4, 1.9, 2.6, 4]) c.entryZoom(zoom, undefined, zoom * 1000, true);
    expect(c).toMatchObject({ overview: true, zoom: 2 });
    // Dropping the gesture stands for lifting the fingers; without this the next step would still
    // belong to the halted pinch.
    c.zoomGesture = null;
    c.entryZoom(2.1, undefined, 9000, true);
    expect(c).toMatchObject({ overview: false, zoom: 2 });
  });
});

describe('zooming out of 3D', () => {
  test('halts at the smallest zoom; the next step shows the whole map', () => {
    const c = in3D({ zoom: 1, pitch: 40, yaw: 10 });
    c.setZoom(0.5);
    expect(c).toMatchObject({ overview: false, zoom: 0.6, minimumStopped: true });
    // This second step goes through reset, which is why the focus returns to the middle and the
    // pitch falls from 40 to its default of 10.
    c.setZoom(0.5);
    expect(c).toMatchObject({ overview: true, zoom: 1, x: WIDTH / 2, y: HEIGHT / 2, detailPitch: 10 });
  });

  test('a wheel that goes on turning does not fall through, a pause does', () => {
    const c = in3D({ zoom: 0.7, pitch: 40, yaw: 10 });
    c.entryZoom(0.5, undefined, 1000);
    // Steps 220 ms apart still count as one turn of the wheel, measured from the latest step and
    // not from the first. The last gap below is 221 ms, which starts a new gesture and lets the
    // view change.
    c.entryZoom(0.5, undefined, 1220);
    c.entryZoom(0.5, undefined, 1440);
    expect(c).toMatchObject({ overview: false, zoom: 0.6 });
    c.entryZoom(0.5, undefined, 1661);
    expect(c.overview).toBe(true);
  });
});

describe('a double tap', () => {
  const anchor = { x: 400, y: 300 };

  test.each([
    { from: 1, flatOnly: false, to: 1.5, overview: false },
    { from: 1, flatOnly: true, to: 1.5, overview: true },
    { from: 1.6, flatOnly: true, to: 2, overview: true },
  ])('from $from, flat only: $flatOnly', ({ from, flatOnly, to, overview }) => {
    const c = camera();
    c.setZoom(from);
    c.tapZoom(anchor, 1000, flatOnly);
    expect(c.tickTapZoom(1300)).toBe(true);
    // A tap aims at 1.5 times the zoom, and flat only caps that at 2, so 1.6 gives 2 and not 2.4.
    // Halfway through its 600 ms the animation has already covered 81.5 % of the way.
    expect(c.zoom).toBeCloseTo(from + (to - from) * 0.815, 3);
    expect(c.tickTapZoom(1600)).toBe(true);
    // The tick that reaches the end still reports true; the one after it is the first to report
    // false.
    expect(c.tickTapZoom(1616)).toBe(false);
    expect(c.zoom).toBeCloseTo(to);
    expect(c.overview).toBe(overview);
  });

  test('keeps the smallest 3D zoom engaged, and gives way to the player', () => {
    // The requested 0.3 becomes 0.6 with the stop engaged, and the tap then ends at 0.6 * 1.5 =
    // 0.9.
    const c = in3D({ zoom: 0.3, pitch: 40, yaw: 0 });
    c.tapZoom(anchor, 0);
    c.tickTapZoom(600);
    expect(c).toMatchObject({ minimumStopped: true });
    expect(c.zoom).toBeCloseTo(0.9);
    c.tapZoom(anchor, 1000);
    // Panning discards the tap animation before anything else, so the next tick has nothing to
    // run.
    c.pan(5, 0);
    expect(c.tickTapZoom(1100)).toBe(false);
  });
});

test.each([
  { pose: {}, zoom: 1, view: { overview: true, zoom: 1, x: WIDTH / 2, y: HEIGHT / 2 } },
  { pose: {}, zoom: 3, view: { overview: false, zoom: 3, x: 500, y: 600, minimumStopped: false } },
  {
    pose: { projection: 'perspective' },
    zoom: 0.3,
    view: { overview: false, zoom: 0.6, minimumStopped: true },
  },
  { pose: { projection: 'orthographic' }, zoom: 2.2, view: { overview: true, zoom: 2.2, x: 500 } },
  { pose: { yaw: 400, pitch: 120 }, zoom: 2, view: { yaw: 400, detailPitch: 90 } },
  { pose: { yaw: Number.NaN }, zoom: 2, view: { yaw: 0, detailPitch: 10 } },
])('focus with $pose at zoom $zoom', ({ pose, zoom, view }) => {
  const c = camera();
  // The zoom is clamped before it decides anything: 0.3 becomes 0.6 and therefore engages the
  // stop. Without a projection only a zoom of exactly 1 means the overview, and that also
  // recentres the focus. Pitch is limited to 90, yaw is stored as given, and NaN leaves the old
  // value.
  c.focus({ x: 500, y: 600, ...pose } as CameraPose, zoom);
  expect(c).toMatchObject(view);
});

test('turning the whole map enters 3D from above', () => {
  const c = camera();
  c.rotate(15, { x: 300, y: 300 });
  expect(c).toMatchObject({ overview: false, zoom: 1, pitch: 90, yaw: 15 });
  // Yaw is wrapped into 0 to 360, so 15 - 30 = -15 is stored as 345.
  c.rotate(-30);
  expect(c.yaw).toBe(345);
});

// Each case is a function, not a finished camera, so that the phone flag is set inside the running
// test; afterEach would already have cleared it otherwise.
describe.each([
  ['overview', () => camera()],
  [
    'overview on a phone held upright',
    () => {
      holdPhone();
      return camera(400, 800);
    },
  ],
  ['3D', () => in3D({ zoom: 3, pitch: 35, yaw: 70 })],
  [
    '3D on a phone held upright',
    () => {
      holdPhone();
      const c = camera(400, 800);
      c.focus({ x: 2000, y: 1200, pitch: 50, yaw: 20 }, 3);
      return c;
    },
  ],
])('%s', (_, make) => {
  test('finds the map point under the screen point at which it shows it', () => {
    const c = make();
    const point = { x: c.x + 90, y: c.y - 60 };
    const screen = c.screen(point.x, point.y);
    const found = c.world(screen.x, screen.y);
    expect(screen.visible).toBe(true);
    expect(found?.x).toBeCloseTo(point.x, 5);
    expect(found?.y).toBeCloseTo(point.y, 5);
  });

  test('shows the focus in the middle of the viewport, at its scale', () => {
    const c = make();
    const { rect } = c;
    expect(c.screen(c.x, c.y).x).toBeCloseTo(rect.x + rect.w / 2, 5);
    expect(c.screen(c.x, c.y).y).toBeCloseTo(rect.y + rect.h / 2, 5);
    // The screen's horizontal runs across the view, where a perspective shortens nothing.
    const across = ((c.portrait ? c.yaw - 90 : c.yaw) * Math.PI) / 180;
    // One world unit along the screen's horizontal must measure fit * zoom pixels. The sine is
    // subtracted because map y grows downward.
    const beside = c.screen(c.x + Math.cos(across), c.y - Math.sin(across));
    expect(beside.x - rect.x - rect.w / 2).toBeCloseTo(c.fit * c.zoom, 5);
  });

  test('keeps a zoomed, turned and dragged map point under the pointer', () => {
    const c = make();
    // The overview ignores panning at zoom 1, so it has to be enlarged first. The rotation later
    // turns the overview cases into 3D, and the held point must survive that switch too.
    c.setZoom(c.zoom * 1.5);
    const anchor = { x: c.rect.w * 0.6, y: c.rect.h * 0.6 };
    const held = c.world(anchor.x, anchor.y);
    c.setZoom(c.zoom * 1.1, anchor);
    c.rotate(20, anchor);
    c.pan(12, -9, anchor);
    const there = c.world(anchor.x + 12, anchor.y - 9);
    expect(there?.x).toBeCloseTo(held?.x ?? Number.NaN, 4);
    expect(there?.y).toBeCloseTo(held?.y ?? Number.NaN, 4);
  });
});

test('a phone held upright shows the east on top, in both views', () => {
  holdPhone();
  const c = camera(400, 800);
  // Screen y grows downward, so a point further east is higher up when its y is smaller.
  const eastIsUp = () => c.screen(c.x, c.y).y > c.screen(c.x + 200, c.y).y;
  expect(eastIsUp()).toBe(true);
  c.focus({ x: 2000, y: 1200, pitch: 60, yaw: 0 }, 3);
  expect(eastIsUp()).toBe(true);
});

describe('on hilly ground', () => {
  function onHills(): Camera {
    const c = in3D({ zoom: 4, pitch: 30, yaw: -50 });
    c.surface = { heightAt };
    return c;
  }

  test('all projections agree', () => {
    const c = onHills();
    const project = c.projector();
    for (const [x, y, above] of [
      [2000, 1200, 0],
      [2300, 1100, 60],
      [1700, 1500, 15],
    ]) {
      const one = c.screen(x, y, above);
      const many = project(x, y, above);
      // Passing the ground height as the fourth argument must give the same result as looking it
      // up. The visible flag of this result is not compared, because the one from screen replaces
      // it.
      const known = project(x, y, above, heightAt(x, y));
      expect(many.x).toBeCloseTo(one.x, 6);
      expect(many.y).toBeCloseTo(one.y, 6);
      expect(many).toEqual({ ...known, visible: one.visible });
    }
  });

  test('a point behind the lens is not visible', () => {
    const c = onHills();
    // The lens is only put in its place by matrix, so its position may not be read before. The
    // point mirrors the focus through the lens; the lens has y pointing up, hence the minus signs.
    c.matrix();
    const behind = { x: c.lens.position.x * 2 - c.x, y: -c.lens.position.y * 2 - c.y };
    expect(c.screen(behind.x, behind.y).visible).toBe(false);
    expect(c.projector()(behind.x, behind.y).visible).toBe(false);
  });

  test('never denies that a ball covers what it covers', () => {
    const c = onHills();
    const project = c.projector();
    const { x, y, z } = c.lens.position;
    const radius = 90;
    for (const share of [0.1, 0.5, 0.9, 0.97]) {
      // The centre lies on the line from the focus, at share 0, to the lens, at share 1, so the
      // ball grows in the picture with each step.
      const center = { x: c.x + (x - c.x) * share, y: c.y + (-y - c.y) * share, z: z * share };
      const away = Math.hypot(center.x - x, center.y + y, center.z - z);
      const across = c.lens.projectionMatrix.elements;
      // The two projection elements turn radius over distance into half the ball's width and
      // height as parts of the viewport's, each capped at 1; their product is the share of the
      // picture it takes.
      const covered = Math.min(1, (across[0] * radius) / away) * Math.min(1, (across[5] * radius) / away);
      expect(project.couldCover?.(center.x, center.y, center.z, radius, covered)).toBe(true);
    }
    expect(project.couldCover?.(c.x, c.y, 0, 1, 0.08)).toBe(false);
  });
});

test('a level view looks over the ground and finds no map point', () => {
  const c = in3D({ zoom: 3, pitch: 0, yaw: 0 });
  c.surface = { heightAt };
  expect(c.world(600, 600)).toBeNull();
  // In a level view world returns null before it computes a matrix, so the lens is still unplaced
  // at z 0. After matrix it stands 40 above the ground at the focus.
  expect(c.lens.position.z).toBe(0);
  c.matrix();
  expect(c.lens.position.z).toBeCloseTo(heightAt(c.x, c.y) + 40);
  const before = { x: c.x, y: c.y };
  // The pointer is above the horizon and hits no plane, so pan falls back to dividing the pixels
  // by the scale.
  c.pan(0, 30, { x: 600, y: 20 });
  expect(c.x).toBeCloseTo(before.x);
  expect(c.y).toBeCloseTo(before.y - 30 / (c.fit * c.zoom));
});

test('a lens that lies in a hill is drawn above it, as soon as somebody asks', () => {
  const c = in3D({ zoom: 3, pitch: 0, yaw: 0 });
  c.surface = { heightAt: (_, y) => (y > c.y + 300 ? 200 : 0) };
  c.matrix();
  const { x, y, z } = c.lens.position;
  expect(z).toBe(40);
  // Only the drawn lens is raised, to 20 above the hill of 200; the lens itself stays at 40.
  expect(c.drawnLens.position.toArray()).toEqual([x, y, 220]);
  c.surface = { heightAt: () => 0 };
  // The cached view records whether there is a surface, not which one, so swapping it goes
  // unnoticed until another value changes.
  c.x += 1;
  c.matrix();
  expect(c.drawnLens).toBe(c.lens);
});

test('a view is computed once, until something in it changes', () => {
  const c = in3D({ zoom: 3, pitch: 30, yaw: 0 });
  const first = c.matrix();
  expect(c.matrix()).toBe(first);
  // A shaken lens belongs to one computed view, so computing the next one must discard it.
  c.displayLens = c.lens.clone();
  c.x += 1;
  expect(c.matrix()).not.toBe(first);
  expect(c.displayLens).toBeNull();
});
