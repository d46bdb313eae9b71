/*
 * Hands the performance panel an object of closures over the page, so its getters read the current
 * state at each call. Visual changes usually end in redraw, which marks the view and wakes the
 * page. Changes to battle rules pass through ifOurs, which answers with a status line instead
 * while a server computes the battle. applyRendering passes the render options on to the platform
 * wrapper, the scene and the ground canvas; cleanCaches empties the chosen caches and adds up what
 * went.
 */
import {
  setCollisionMode,
  setNavigationProfile,
  setNavigationTest,
  setSightBlocking,
} from '../battle/motion/navigationSwitches';
import { cleanup } from '../battle/state/battleCleanup';
import { renderVisibility } from '../map/fog/renderVisibility';
import { clearSprites } from '../map/sprites/spriteCaches';
import { fogChanged, unitsChanged } from '../map/view/pictureChanges';
import { showCleanupCue } from '../page/cleanupCue';
import type { CleanKind, ControlsBridge } from '../page/handles/panelHandles';
import { isServerBattle, redrawView, simulatedBattle, wake } from '../page/pageActivity';
import { element } from '../page/pageElements';
import type { BattlePage } from '../page/pageState';
import { status } from '../page/statusLine';
import type { BattleState } from '../records/battleTypes';
import { MIX } from '../sound/soundKinds';
import { styles } from '../view/renderStyles';
import { select3DMode } from './sceneSwitching';

/** The page as the performance panel sees it. What the panel changes is drawn with the next frame. */
export function controlsBridge(page: BattlePage): ControlsBridge {
  const redraw = () => {
    redrawView(page);
    wake(page);
  };
  /** Rules of a battle that others compute are not this device's to change. */
  const ifOurs = (tag: string, refusal: string, change: (battle: BattleState) => void) => {
    // The battle is fetched at the moment of the change, and only once the server case is ruled
    // out, so no setter holds on to an older battle.
    if (isServerBattle(page.state)) status(page, tag, refusal);
    else change(simulatedBattle(page));
  };
  const RULES = '联机规则';
  return {
    options: page.renderOptions,
    soundKinds: Object.keys(MIX),
    // A getter, because page.audio can still be null when the bridge is made; a plain property
    // would keep that first value.
    get audio() {
      return page.audio;
    },
    is3D: () => !page.threeDisabled,
    threeMode: () => page.threeDisplayMode,
    set3DMode: (mode, focus) => select3DMode(page, mode, focus),
    renderCapabilities: () => page.scene?.renderCapabilities ?? { webgl: 0, samples: [0] },
    rendering() {
      applyRendering(page);
      redraw();
    },
    wrecks() {
      unitsChanged(page);
      redraw();
    },
    detail() {
      // In 3D the models are rebuilt at once for what is visible now; on the flat map they are
      // only marked as dirty.
      if (page.camera.is3D) page.scene?.rebuildModels(page.state, renderVisibility(page));
      else if (page.scene) page.scene.modelsDirty = true;
      redraw();
    },
    material(value) {
      page.scene?.setSurface(value);
      redraw();
    },
    fogColor() {
      fogChanged(page);
      redraw();
    },
    collision: () => page.state.collisionMode ?? 'basic',
    setCollision(value) {
      ifOurs(RULES, '当前战局由服务器执行寻路', (battle) => setCollisionMode(battle, value));
    },
    navigationProfile: () => page.state.navigationProfile ?? 'desktop',
    setNavigationProfile(profile, collision) {
      ifOurs(RULES, '当前战局由服务器执行寻路', (battle) => setNavigationProfile(battle, profile, collision));
    },
    navigationTest: (key) => Boolean(page.state.navigationTests[key]),
    setNavigationTest(key, value) {
      ifOurs(RULES, '不能只在本机修改共同战局的战术', (battle) => setNavigationTest(battle, key, value));
    },
    visibility: () => page.state.sightBlocking,
    setVisibility(value) {
      ifOurs('联机视野', '服务器只发送当前可见的敌方状态', (battle) => {
        // The switch comes before fogChanged and redraw, so the fog is drawn again under the new
        // rule.
        setSightBlocking(battle, value);
        fogChanged(page);
        redraw();
      });
    },
    shadows(value) {
      page.scene?.setShadowMode(value);
      redraw();
    },
    notice: (text) => status(page, '性能测试', text),
    clearEffects() {
      if (page.scene?.units) {
        // The queue is emptied and the cursor moved to the battle's current event number together,
        // so that neither still refers to older events.
        page.scene.units.effectEvents.length = 0;
        page.scene.units.eventCursor = page.state.eventSequence;
      }
      page.scene?.cinematic?.cancel();
      redrawView(page);
    },
    clean(kind = 'all') {
      const cleaned = cleanCaches(page, kind);
      redraw();
      showCleanupCue(page);
      return cleaned;
    },
  };
}

/** Brings the render options in force. */
function applyRendering(page: BattlePage): void {
  const { renderOptions } = page;
  globalThis.OrvaneRiVoMobile?.applyRendering?.(renderOptions);
  page.scene?.setRendering(renderOptions);
  const { renderStyle } = renderOptions;
  // Object.hasOwn keeps inherited names such as 'toString' from passing for a style. An unknown
  // style clears the filter.
  const filter = Object.hasOwn(styles, renderStyle) ? styles[renderStyle].filter : '';
  element('groundScene').style.filter = filter;
}

/** Answers how many entries went. */
function cleanCaches(page: BattlePage, kind: CleanKind): number {
  const { state, scene, rocketMarkers } = page;
  let cleaned = 0;
  if (kind === 'all' || kind === 'expired' || kind === 'navigation') {
    // The second argument is false for 'expired' alone; 'all' and 'navigation' pass true.
    cleaned += cleanup(simulatedBattle(page), kind !== 'expired');
  }
  if (kind === 'all' || kind === 'sprites') cleaned += clearSprites();
  // Runs for each kind of cleaning and drops markers whose actor is no longer in the battle.
  // Deleting the current key while walking through a Map is allowed.
  for (const id of rocketMarkers.keys()) {
    if (!state.actorIndex.has(id) && rocketMarkers.delete(id)) cleaned++;
  }
  if (scene && (kind === 'all' || kind === 'effects')) {
    // The length is read before resetEffects, so the total counts what was there beforehand.
    cleaned += scene.units?.effectEvents.length ?? 0;
    scene.resetEffects(state.eventSequence);
  }
  if (scene && (kind === 'all' || kind === 'renderer')) {
    scene.renderer?.renderLists.dispose();
    // The render lists count as one entry, however many they are.
    cleaned++;
  }
  return cleaned;
}
