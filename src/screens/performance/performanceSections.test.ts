/*
 * Tests the panel's sections through their button lists, without drawing them. Before each test a
 * fresh set of choices is made from a small bridge, a storage backed by a map and options for a
 * low level of detail. The helpers find buttons by section key and label, press them, and the
 * tests then look at the options, the stored text or the calls that reached the bridge. Because
 * the lists are built anew on every look-up, a test sees the state after a press only by asking
 * again.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { createRenderOptions } from '../../page/renderOptions';
import { MIX } from '../../sound/soundKinds';
import type { PanelChoices, PanelControl } from './panelControls';
import { SECTIONS } from './performanceSections';
import { soundGroups } from './soundSection';

let choices: PanelChoices;
let stored: Map<string, string>;

beforeEach(() => {
  stored = new Map();
  const storage = {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, text: string) => void stored.set(key, text),
  };
  const muted = new Set<string>();
  // Holds just what these tests touch; a section that calls anything else, such as
  // `navigationTest`, throws. There is no `visibility`, so sight falls back on the choices until a
  // test adds it.
  const bridge = {
    soundKinds: Object.keys(MIX),
    audio: {
      disabledKinds: muted,
      // The set holds the silent kinds, so switching a kind on deletes it and switching it off
      // adds it.
      setKindEnabled: (kind: string, on: boolean) => void (on ? muted.delete(kind) : muted.add(kind)),
    },
    threeMode: vi.fn(() => 'normal'),
    set3DMode: vi.fn(),
    renderCapabilities: () => ({ webgl: 2, samples: [0, 4] }),
    rendering: vi.fn(),
    navigationProfile: vi.fn(() => 'desktop'),
    setNavigationProfile: vi.fn(),
    collision: () => 'basic',
    notice: vi.fn(),
    setVisibility: vi.fn(),
    clearEffects: vi.fn(),
  };
  choices = {
    bridge: bridge as unknown as PanelChoices['bridge'],
    options: createRenderOptions({}, { detail: 'low', material: 'efficient' }, storage),
    device: {},
    storage,
    collision: 'none',
    sightBlocking: false,
    switching3D: false,
  };
});

/**
 * Flattens the rows, so tests need not know how buttons are grouped. An unknown key gives an empty
 * list.
 */
function controls(section: string): PanelControl[] {
  return (
    SECTIONS.find(({ key }) => key === section)
      ?.rows(choices)
      .flat() ?? []
  );
}

function control(section: string, label: string): PanelControl {
  const found = controls(section).find((one) => one.label === label);
  if (!found) throw new Error(`There is no switch "${label}"`);
  return found;
}

const pressed = (section: string) =>
  controls(section)
    .filter((one) => one.pressed)
    .map(({ label }) => label);

test('every sound of the game has one button that silences it', () => {
  const kinds = soundGroups(Object.keys(MIX)).flatMap(([, group]) => group);
  // A kind standing in two groups would make the set smaller than the list; the next check finds
  // kinds that are in no group.
  expect(new Set(kinds).size).toBe(kinds.length);
  expect(Object.keys(MIX).filter((kind) => !kinds.includes(kind))).toEqual([]);
});

test('a group of which one kind is heard falls silent as a whole', () => {
  // With one kind muted, its group still counts as heard, but the button for all sounds does not.
  choices.bridge.audio?.setKindEnabled('mud', false);
  expect(pressed('sounds')).toContain('地面撞击');
  expect(pressed('sounds')).not.toContain('全部声音');
  control('sounds', '地面撞击').press();
  expect(pressed('sounds')).not.toContain('地面撞击');
  control('sounds', '全部声音').press();
  expect(choices.bridge.audio?.disabledKinds.size).toBe(0);
});

test('a style is taken off by a second press, and what was chosen is stored', () => {
  control('render', '战损').press();
  expect(choices.options.renderStyle).toBe('damage');
  expect(JSON.parse(stored.get('orv-render-quality') ?? '').renderStyle).toBe('damage');
  // Looked up again on purpose: the first button still holds 'none' as the chosen style and would
  // set 'damage' once more.
  control('render', '战损').press();
  expect(choices.options.renderStyle).toBe('none');
  expect(choices.bridge.rendering).toHaveBeenCalledTimes(2);
});

test('a stored style that no longer exists counts as none', () => {
  // A name that plain objects inherit, so it is found by a simple property access but not by
  // `Object.hasOwn`.
  choices.options.renderStyle = 'constructor';
  expect(pressed('render')).toContain('无');
});

test('what the graphics card can not smooth is not offered', () => {
  const refused = controls('render').filter(({ disabled }) => disabled);
  // The bridge offers 0 and 4 samples, which leaves 2 and 8 of the four buttons disabled.
  expect(refused.map(({ label }) => label)).toEqual(['2×', '8×']);
});

test('while the 3D view is being switched, no second switch begins; a failure sets it free', async () => {
  const { set3DMode } = choices.bridge;
  // Replaced at once by the promise's own `reject`, so the test decides when the switch fails.
  let fail = (_: Error) => {};
  vi.mocked(set3DMode).mockReturnValueOnce(new Promise((_, reject) => (fail = reject)));
  const first = control('three', '完全关闭').press();
  control('three', '自动关闭').press();
  expect(set3DMode).toHaveBeenCalledTimes(1);
  fail(new Error('lost'));
  // Waiting for the rejection lets the `finally` of the first press clear the flag before the next
  // press.
  await expect(first).rejects.toThrow('lost');
  await control('three', '自动关闭').press();
  expect(set3DMode).toHaveBeenLastCalledWith('auto');
});

test('a 3D view that is off is switched on by the same button', async () => {
  vi.mocked(choices.bridge.threeMode).mockReturnValue('off');
  await control('three', '打开3d视图').press();
  expect(choices.bridge.set3DMode).toHaveBeenCalledWith('normal');
});

test('the chosen way of colliding is kept for the next battle', () => {
  expect(pressed('collision')).toEqual(['基本']);
  // The bridge reports 'desktop' as the active profile, so the reserved row has nothing pressed
  // although the mode is known.
  expect(pressed('reserved')).toEqual([]);
  control('reserved', '手机保留·空间哈希').press();
  expect(choices.collision).toBe('spatial');
  expect(choices.bridge.setNavigationProfile).toHaveBeenCalledWith('mobile-reserved', 'spatial');
});

test('the way of seeing is that of the battle on display, else what was chosen last', () => {
  expect(pressed('vision')).toEqual(['不遮挡']);
  choices.sightBlocking = true;
  expect(pressed('vision')).toEqual(['遮挡']);
  // The bridge now says false while the choice is still true, which shows that the bridge goes
  // first.
  choices.bridge.visibility = () => false;
  expect(pressed('vision')).toEqual(['不遮挡']);
});

test('a phone says that it computes no blocked sight, and changes nothing', () => {
  // `device` is readonly, so the choices are replaced as a whole; the helpers read the variable at
  // each call and see the new one.
  choices = { ...choices, device: { enabled: true } };
  control('vision', '遮挡').press();
  expect(choices.bridge.notice).toHaveBeenCalledWith('手机版不运行视野遮挡计算');
  expect(choices.bridge.setVisibility).not.toHaveBeenCalled();
});
