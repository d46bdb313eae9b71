/*
 * Wraps the methods of a placement overlay so that an order's facing is settled by a second click,
 * by a mouse pointer that stays far away or by an idle phone. The originals are bound first and
 * called from the wrappers. begin remembers the battle state, move and click change the draft, and
 * draw checks the timers, confirms or closes the draft, and then paints it. Orders pass through
 * applyDraft, which sends one only if command or heading changed.
 */
import type { SeenBattle } from '../../page/seenBattle';
import type { Point } from '../../records/battleTypes';
import { bearing } from '../../rules/bearings';
import { distanceTo, type OrderDraft, type OrderPlacement, SAME_PLACE } from './orderPlacement';

// An order goes out with its first tap. What follows only turns it: a second tap, or the confirmation that comes by
// itself when the player turns to something else.

/** Distances in world units from the order's point, times in ms. */
const DIMMED_BEYOND = 500;
/**
 * Between 500 and 700 the controls only dim; the countdown to confirmation needs more than 700.
 */
const AWAY_BEYOND = 700;
const AWAY_TIME = 1000;
const PHONE_IDLE_TIME = 1300;
const SHOWN_AFTER_FACING = 1000;
const FADE = 300;

/** Makes the dots of the preview as small as those of the opening. */
export function shrinkPlacementDots({ ctx }: OrderPlacement): void {
  const arc = ctx.arc.bind(ctx);
  ctx.arc = (x, y, radius, start, end, counterclockwise) => {
    const small = radius / 2;
    ctx.lineWidth = 0.5;
    // A caller such as drawOrderPreview has moved to the edge of the full circle. Without this
    // move a line would join that point to the smaller circle: for radius 2.4 at x = 0, from 2.4
    // to 1.2.
    ctx.moveTo(x + Math.cos(start) * small, y + Math.sin(start) * small);
    arc(x, y, small, start, end, counterclockwise);
  };
}

/** Replaces the overlay's own rules of confirmation; what it draws and commits stays its own. */
export function restorePlacementControls(overlay: OrderPlacement, clock = () => performance.now()): void {
  const begin = overlay.begin.bind(overlay);
  const applyDraft = overlay.applyDraft.bind(overlay);
  const draw = overlay.draw.bind(overlay);
  const move = overlay.move.bind(overlay);
  const cancel = overlay.cancel.bind(overlay);
  const refresh = overlay.refresh.bind(overlay);
  let begunIn: SeenBattle | null = null;

  function isValid(draft: OrderDraft): boolean {
    const state = overlay.getState();
    // Compared by identity: a replaced battle ends the draft even if its content is equal.
    return state === begunIn && state.phase === 'running' && state.activeEra === draft.era;
  }

  overlay.refresh = () => {
    const { draft } = overlay;
    // Each refresh of an open draft restarts the phone's idle time.
    if (overlay.mobile && draft && !draft.submitted) draft.idleAt = clock();
    refresh();
  };

  overlay.applyDraft = () => {
    const { draft } = overlay;
    if (!draft || draft.submitted || !isValid(draft)) return;
    const { command, heading, applied } = draft;
    if (!applied || applied.command !== command || applied.heading !== heading) {
      applyDraft();
      draft.applied = { command, heading };
    }
    // Without a settled facing the draft stays open after its order, so that a later turn can send
    // another.
    if (draft.facingAt === null) return;
    if (draft.optionChosen) draft.submitted = true;
    draft.closeAt = draft.facingAt + SHOWN_AFTER_FACING;
  };

  overlay.begin = (point, offerChoice, route) => {
    // Set before begin runs, since a begin that applies its draft at once would otherwise fail
    // isValid and send nothing.
    begunIn = overlay.getState();
    const accepted = begin(point, offerChoice, route);
    if (accepted && overlay.draft) {
      overlay.draft.menuUntil = Number.POSITIVE_INFINITY;
      overlay.draft.controlAlpha = 1;
      overlay.canvas.style.opacity = '1';
    }
    return accepted;
  };

  overlay.cancel = () => {
    overlay.canvas.style.opacity = '1';
    begunIn = null;
    cancel();
  };

  overlay.move = (point) => {
    if (overlay.mobile) {
      move(point);
      return;
    }
    const { draft } = overlay;
    if (!draft || draft.submitted) return;
    if (!isValid(draft)) {
      overlay.cancel();
      return;
    }
    const distance = point ? distanceTo(draft, point) : Number.POSITIVE_INFINITY;
    draft.menuNear = false;
    draft.controlAlpha = distance > DIMMED_BEYOND ? 0.66 : 1;
    // The first moment beyond 700 is kept while the pointer moves about out there; coming back
    // clears it. A null point counts as infinitely far.
    draft.awayAt = distance > AWAY_BEYOND ? (draft.awayAt ?? clock()) : null;
    if (draft.facingAt === null && point && distance > SAME_PLACE) {
      face(draft, point);
      // Refreshed but not applied: turning with the pointer sends no order.
      overlay.refresh();
    }
  };

  overlay.click = (point) => {
    const { draft } = overlay;
    if (!draft) return false;
    if (!isValid(draft)) {
      overlay.cancel();
      return true;
    }
    if (draft.submitted || draft.facingAt !== null) return true;
    if (distanceTo(draft, point) > SAME_PLACE) face(draft, point);
    draft.pocketScale = 1;
    // Set before applyDraft, which computes closeAt from it. A click on the order's own place
    // keeps the heading.
    draft.facingAt = clock();
    draft.awayAt = null;
    draft.menuAwayAt = null;
    overlay.refresh();
    overlay.applyDraft();
    return true;
  };

  overlay.draw = (now, width, height) => {
    const { draft } = overlay;
    if (!draft) {
      draw(now, width, height);
      return;
    }
    if (!isValid(draft)) {
      overlay.cancel();
      return;
    }
    if (draft.facingAt !== null) draft.closeAt = draft.facingAt + SHOWN_AFTER_FACING;
    if (!draft.submitted) {
      if (overlay.mobile) confirmIdle(draft, now);
      else confirmAway(draft, now);
    }
    if (draft.closeAt !== null && now >= draft.closeAt) {
      overlay.cancel();
      return;
    }
    drawInFull(draft, now, width, height);
  };

  /** A phone left alone sends the regiments on, facing the enemy. */
  function confirmIdle(draft: OrderDraft, now: number): void {
    if (draft.idleAt === undefined || now - draft.idleAt < PHONE_IDLE_TIME) return;
    // Marks a choice that made itself, so that drawInFull can hide it while painting.
    draft.autoMenu = !draft.optionChosen;
    if (draft.facingAt === null) {
      draft.heading = draft.ahead;
      draft.facingAt = now;
      // The bound original is called, as the wrapper would restart the idle time.
      refresh();
    }
    draft.optionChosen = true;
    overlay.applyDraft();
  }

  /** A pointer that stays far away has confirmed the facing last shown. */
  function confirmAway(draft: OrderDraft, now: number): void {
    if (draft.awayAt === null || now - draft.awayAt < AWAY_TIME) return;
    draft.autoMenu = !draft.optionChosen;
    draft.facingAt ??= now;
    draft.optionChosen = true;
    overlay.applyDraft();
  }

  /** The overlay's own drawing would fade, finish or close a draft by these three marks. */
  function drawInFull(draft: OrderDraft, now: number, width: number, height: number): void {
    const { facingAt, awayAt, optionChosen } = draft;
    draft.facingAt = null;
    draft.awayAt = null;
    if (draft.autoMenu) draft.optionChosen = false;
    try {
      draw(now, width, height);
    } finally {
      // Painting may have cancelled or replaced the draft; then nothing is written back.
      if (overlay.draft === draft) {
        Object.assign(draft, { facingAt, awayAt, optionChosen });
        const opacity = String(controlOpacity(draft, now));
        overlay.menu.style.opacity = opacity;
        overlay.canvas.style.opacity = opacity;
      }
    }
  }
}

function face(draft: OrderDraft, point: Point): void {
  draft.heading = bearing(draft.point, point);
  draft.pocketScale = 1;
}

function controlOpacity(draft: OrderDraft, now: number): number {
  const near = draft.menuNear ? 1 : draft.controlAlpha || 1;
  if (draft.facingAt === null) return near;
  // Fades over the last 300 ms: with the facing set at 100, a frame at 950 gives (1100 - 950) /
  // 300 = 0.5.
  return near * Math.min(1, Math.max(0, (draft.facingAt + SHOWN_AFTER_FACING - now) / FADE));
}
