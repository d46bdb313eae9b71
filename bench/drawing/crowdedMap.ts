// Runs in the browser: a battle of 700 units in sight of each other, on the canvases of the flat map.
import { OrvaneRiVoDesignModel as M } from '../../src/battle/battleModel';
import { actor } from '../../src/battle/state/actorFactory';
import { drawFog } from '../../src/map/fog/fogCanvas';
import { drawCanvas } from '../../src/map/overview/overviewCanvas';
import { fogChanged } from '../../src/map/view/pictureChanges';
import { type BattlePage, pageValues } from '../../src/page/pageState';
import { createRenderOptions } from '../../src/page/renderOptions';
import type { BattleState, Team } from '../../src/records/battleTypes';
import { VEHICLES } from '../../src/rules/combat/regimentMakeup';
import { Camera } from '../../src/view/camera/camera';

const SIZE = { w: 1600, h: 900, dpr: 1.25 };
/**
 * Nothing is found and nothing is kept, so saved settings can't change the measurement.
 */
const noStorage = { getItem: () => null, setItem() {} };
const REGIMENTS_A_SIDE = 14;

export interface Redraws {
  units: number;
  /** Milliseconds of one call each, without and with the browser's painting. */
  forces: number[];
  painted: number[];
  fog: number[];
  unchanged: number[];
}

declare global {
  var measureRedraws: (runs: number) => Redraws;
}

// Builds one page and uses it for all four measurements, in the order of the result's fields. The
// last one relies on the redraws before it: the picture is then already up to date.
globalThis.measureRedraws = (runs) => {
  const page = crowdedPage();
  const timed = (work: () => void): number[] => {
    // Twenty calls go untimed, so that the engine has compiled the code and caches are filled
    // before the first sample.
    for (let i = 0; i < 20; i++) work();
    return Array.from({ length: runs }, () => {
      const start = performance.now();
      work();
      return performance.now() - start;
    });
  };
  // The flag asks for the whole picture although the battle stands still; the measurement of
  // unchanged frames leaves it out.
  const redraw = () => drawCanvas(page, undefined, true);
  return {
    units: page.state.units.length + page.state.enemies.length,
    forces: timed(redraw),
    painted: timed(() => {
      redraw();
      // A browser may put off its painting. Reading a pixel back makes it finish first, so that
      // the painting falls within the measured time.
      page.ctx.getImageData(0, 0, 1, 1);
    }),
    fog: timed(() => {
      // The answer is ignored: the check counts towards the time, and the fog is drawn whatever it
      // says.
      fogChanged(page);
      drawFog(page);
    }),
    unchanged: timed(() => drawCanvas(page)),
  };
};

function crowdedPage(): BattlePage {
  const camera = new Camera(M.WIDTH, M.HEIGHT);
  camera.layout({ x: 0, y: 0, w: SIZE.w, h: SIZE.h });
  const { a, b, c, d, e, f } = camera.matrix();
  // This replaces the whole body, so it has to come before the canvases are appended.
  document.body.innerHTML = '<div id="groundScene"><svg id="terrainMap"></svg></div>';
  const page = {
    ...pageValues(crowdedBattle()),
    camera,
    renderOptions: createRenderOptions({}, { detail: 'low', material: 'efficient' }, noStorage),
    scene: null,
    ctx: canvas('actorsCanvas', SIZE.dpr),
    fog: canvas('fogCanvas', 900 / SIZE.w),
    renderSize: SIZE,
    fogSize: { ...SIZE, dpr: 900 / SIZE.w },
    projection: { scale: camera.fit, a, b, c, d, x: e, y: f },
  };
  // No orders are given and no frames run, so the page's other instruments are not asked for.
  return page as unknown as BattlePage;
}

function canvas(id: string, dpr: number): CanvasRenderingContext2D {
  const made = document.createElement('canvas');
  made.id = id;
  // At 1.25 the actors get 2000 by 1125 pixels; the fog, at 900 / 1600, gets 900 by 506.
  made.width = Math.round(SIZE.w * dpr);
  made.height = Math.round(SIZE.h * dpr);
  document.body.append(made);
  const context = made.getContext('2d');
  if (!context) throw new Error('This browser can not draw');
  return context;
}

function crowdedBattle(): BattleState {
  const s = M.create(1);
  Object.assign(s, { phase: 'running', elapsed: 60, units: [], enemies: [] });
  // Fourteen regiments of 25 on two sides make the 700 units.
  for (let group = 0; group < REGIMENTS_A_SIDE; group++) {
    for (const team of [0, 1] as const) addRegiment(s, team, group);
  }
  return s;
}

/** Five vehicles with four men each, hurt and in combat, so that all signs around them are drawn too. */
function addRegiment(s: BattleState, team: Team, group: number): void {
  const side = team === 0 ? s.units : s.enemies;
  // The sides stand at 2160 and 2340, 180 apart.
  const x = 2250 + (team === 0 ? -90 : 90);
  const faction = team === 0 ? 'china' : 'usa';
  VEHICLES.slice(0, 5).forEach((role, i) => {
    // Five vehicles reach 96 down from the first, so a regiment ends before the next begins 130
    // further on.
    const y = 250 + group * 130 + i * 24;
    const vehicle = { id: `${team}_${group}_${i}`, type: 'vehicle', role, team, faction, x, y } as const;
    side.push(actor(s, vehicle));
    for (let slot = 0; slot < 4; slot++) {
      const id = `${vehicle.id}_${slot}`;
      side.push(actor(s, { id, type: 'infantry', role: 'rifle', team, faction, x: x + 14 * slot, y: y + 9 }));
    }
  });
  // Goes over the whole side again for each new regiment. That changes nothing for the earlier
  // ones, since health is worked out from the maximum and not from what is left.
  for (const unit of side) Object.assign(unit, { known: true, hp: unit.maxHp * 0.7, aimHeading: 0.3 });
}
