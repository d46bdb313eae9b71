/*
 * Builds the buttons for the battle side of the panel: collision, tactics, sight and cleaning. The
 * builders with a state ask the bridge for it when called and fix the answer in `pressed` and in
 * the press handlers, so a list holds only until the next change and must then be built again.
 * Collision and sight are written both to the shared choices and to the bridge, while tactics go
 * to the bridge alone.
 */
import type { CleanKind } from '../../page/handles/panelHandles';
import type { CollisionMode, NavigationProfile } from '../../records/battleTypes';
import { choice, type PanelChoices, type PanelControl } from './panelControls';

const CLEANING: readonly (readonly [string, CleanKind])[] = [
  ['全部清理', 'all'],
  ['寻路缓存', 'navigation'],
  ['二维贴图缓存', 'sprites'],
  ['瞬态特效', 'effects'],
  ['渲染缓存', 'renderer'],
  ['过期战场数据', 'expired'],
];

export function collisionControls(choices: PanelChoices): PanelControl[] {
  return navigationChoice(choices, 'desktop', [
    ['无', 'none'],
    ['基本', 'basic'],
    ['空间哈希·位置约束', 'spatial'],
  ]);
}

/** Routes as phones had them; they leave out what was added to the tactics later. */
export function reservedControls(choices: PanelChoices): PanelControl[] {
  const controls = navigationChoice(choices, 'mobile-reserved', [
    ['手机保留·无', 'none'],
    ['手机保留·基本', 'basic'],
    ['手机保留·空间哈希', 'spatial'],
  ]);
  // The title is added afterwards, as `choice` gives a button only its label, state and press.
  return controls.map((control) => ({ ...control, title: '原版手机寻路策略；选择后关闭新增战术规则' }));
}

function navigationChoice(
  choices: PanelChoices,
  profile: NavigationProfile,
  labels: readonly (readonly [string, CollisionMode])[],
): PanelControl[] {
  const { bridge } = choices;
  // A row whose profile is not the active one gets null, so none of its buttons is pressed. With
  // 'desktop' active and 'basic' as the mode, 基本 is pressed and the reserved row shows nothing.
  const chosen = bridge.navigationProfile() === profile ? bridge.collision() : null;
  return choice(labels, chosen, (collision) => {
    choices.collision = collision;
    bridge.setNavigationProfile(profile, collision);
  });
}

/** Both rules by their old and their new form. */
export function tacticsControls({ bridge }: PanelChoices): PanelControl[] {
  const danger = bridge.navigationTest('dangerRadius');
  const barracks = bridge.navigationTest('barracksPassThrough');
  return [
    {
      label: '危险区原策略',
      pressed: !danger,
      press: () => bridge.setNavigationTest('dangerRadius', false),
    },
    {
      label: '兵营原规则',
      pressed: !barracks,
      press: () => bridge.setNavigationTest('barracksPassThrough', false),
    },
    {
      label: '兵营通行',
      title: '取消主动驱离，允许穿过保护区，目的地仍限制在保护区外',
      pressed: barracks,
      // Flips the value read when the row was built, while the button for the old rule can only
      // set false.
      press: () => bridge.setNavigationTest('barracksPassThrough', !barracks),
    },
    {
      label: '危险区半径50%',
      title: '新指令的区内单位直接前往目的地，区外单位避开中心50%半径；旧指令维持原避让',
      pressed: danger,
      press: () => bridge.setNavigationTest('dangerRadius', !danger),
    },
  ];
}

export function visionControls(choices: PanelChoices): PanelControl[] {
  const { bridge, device } = choices;
  // A false from the bridge counts as an answer; the stored choice is used only when the bridge
  // has no `visibility` or gives null or undefined.
  const sightBlocking = bridge.visibility?.() ?? choices.sightBlocking;
  const block = (blocking: boolean) => {
    choices.sightBlocking = blocking;
    bridge.setVisibility(blocking);
  };
  const open = { label: '不遮挡', pressed: !sightBlocking, press: () => block(false) };
  const blocked = { label: '遮挡', pressed: sightBlocking };
  if (!device.enabled) return [open, { ...blocked, press: () => block(true) }];
  const refuse = () => bridge.notice('手机版不运行视野遮挡计算');
  // The press ends in a notice, with choices and bridge untouched, so there is nothing to redraw.
  return [open, { ...blocked, press: refuse, changesNothing: true }];
}

export function cleaningControls({ bridge }: PanelChoices): PanelControl[] {
  return CLEANING.map(([label, kind]) => ({
    label,
    // `clean` runs while the text is put together, so the notice carries the number that this very
    // press returned.
    press: () => bridge.notice(`${label}：已处理 ${bridge.clean(kind)} 项`),
    changesNothing: true,
  }));
}
