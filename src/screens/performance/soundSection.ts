/*
 * Builds the sound switches of the panel: one button for everything, then one for each group of
 * kinds. The state lives in the audio object of the bridge, whose set of disabled kinds decides
 * which buttons look pressed, and a press writes back to it through setKindEnabled. Without audio
 * there are no buttons.
 */
import { FACTIONS } from '../../battle/state/battleTables';
import type { ControlsBridge } from '../../page/handles/panelHandles';
import type { PanelChoices, PanelControl } from './panelControls';

type SoundGroup = readonly [label: string, kinds: readonly string[]];

const GROUPS: readonly SoundGroup[] = [
  ['开炮', ['cannon', 'artillery', 'artillery2030', ...FACTIONS.map(({ id }) => `cannon2030_${id}`)]],
  ['枪械', ['rifle', 'autocannon', 'heavyGun', 'vehicleGun', 'labCannon', 'ciws', 'labCiws']],
  ['特色武器', ['machineSniper', 'crawlerGun', 'stickyLaunch', 'microLaunch']],
  ['火箭发射', ['rocket']],
  ['火箭飞行', ['rocketFlyby', 'rocketJet2030']],
  ['爆炸', ['explosion', 'earthBlast', 'artilleryBlast', 'barrage', 'destruction', 'demolition']],
  ['金属撞击', ['metal', 'ricochet', 'shieldMetal', 'labMetal']],
  ['地面撞击', ['impact', 'stone', 'mud', 'water', 'labEarth']],
  ['发动机', ['engine']],
  ['飞机', ['jet1970', 'jet2030']],
  ['装填', ['reload', 'labReload']],
  ['主体细节', []],
  ['开战', ['startCue']],
];

/** Which kinds of sound each button silences. What is heard only in close-up tells so by its name. */
export function soundGroups(kinds: readonly string[]): SoundGroup[] {
  const details = kinds.filter((kind) => kind.startsWith('detail'));
  // A group with an empty list takes the detail kinds instead, so a new group must name its kinds.
  return GROUPS.map(([label, own]) => [label, own.length > 0 ? own : details]);
}

export function soundControls({ bridge }: PanelChoices): PanelControl[] {
  const { audio } = bridge;
  if (!audio) return [];
  const all: PanelControl = {
    label: '全部声音',
    pressed: audio.disabledKinds.size === 0,
    press: () => enableSounds(bridge),
  };
  const groups = soundGroups(bridge.soundKinds).map(([label, kinds]) => {
    // One audible kind is enough: with one of the four metal kinds disabled the button is still
    // pressed, and a press silences all four. The value is fixed here, so the list must be built
    // anew before a press can do the opposite.
    const heard = kinds.some((kind) => !audio.disabledKinds.has(kind));
    return {
      label,
      pressed: heard,
      press() {
        for (const kind of kinds) audio.setKindEnabled(kind, !heard);
      },
    };
  });
  return [all, ...groups];
}

export function enableSounds({ audio, soundKinds }: ControlsBridge): void {
  for (const [, kinds] of soundGroups(soundKinds)) {
    for (const kind of kinds) audio?.setKindEnabled(kind, true);
  }
}
