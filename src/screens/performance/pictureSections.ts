/*
 * Builds the buttons that decide how the battle looks: 3D view, rendering, models, shadows,
 * effects and fog colour. Apart from the 3D mode, which is asked from and set on the bridge, the
 * state lives in the shared render options. A press writes the option first and then tells the
 * bridge, since several of the bridge's calls take no value. Rendering choices and wrecks are also
 * saved from here.
 */
import { type RenderOptions, saveRenderOptions } from '../../page/renderOptions';
import { styles } from '../../view/renderStyles';
import { choice, type PanelChoices, type PanelControl, switches } from './panelControls';

/**
 * `as const` keeps the names as literal types, so they can index the render options. The list
 * serves the single switches, the button for all, and the panel's reset alike.
 */
const EFFECTS = [
  ['特效总开关', 'effects'],
  ['烟雾', 'smoke'],
  ['黑烟', 'blackSmoke'],
  ['子弹', 'bullets'],
  ['炮弹', 'shells'],
  ['火箭弹', 'rockets'],
  ['火炮弹', 'artillery'],
  ['燃烧闪光', 'fire'],
  ['火星残片', 'sparks'],
] as const;

const FOG_COLORS = [
  ['白色', '#ffffff'],
  ['灰色', '#889ba5'],
  ['黑色', '#111111'],
  ['红色', '#d94b4b'],
  ['橙色', '#e98832'],
  ['黄色', '#e7cf3e'],
  ['绿色', '#409f57'],
  ['青色', '#3cb5b5'],
  ['蓝色', '#427cd2'],
  ['紫色', '#9b60be'],
] as const;

export function threeControls(choices: PanelChoices): PanelControl[] {
  const { bridge } = choices;
  const mode = bridge.threeMode();
  const off = mode === 'off';
  const labels = [
    ['正常显示', 'normal'],
    ['自动关闭', 'auto'],
    [off ? '打开3d视图' : '完全关闭', 'off'],
  ] as const;
  return labels.map(([label, value]) => ({
    label,
    pressed: value === mode,
    async press() {
      // The flag is in the shared choices and not in this list, so it also stops buttons that were
      // drawn while a switch is still running.
      if (choices.switching3D) return;
      choices.switching3D = true;
      try {
        // The last button works both ways: it sends 'off' while the view is on, and 'normal' when
        // the mode was 'off' as the row was built.
        await bridge.set3DMode(value === 'off' && off ? 'normal' : value);
      } finally {
        // Cleared after a failure too, or no later press would get through; the error itself still
        // reaches the caller.
        choices.switching3D = false;
      }
    },
  }));
}

/** In three rows: what makes the picture fine, how smooth its edges are, and its colours and mists. */
export function renderRows(choices: PanelChoices): PanelControl[][] {
  const { bridge, options } = choices;
  const changed = () => {
    save(choices);
    bridge.rendering();
  };
  const fineness = switches(
    options,
    [
      ['高清分辨率', 'highResolution'],
      ['流畅帧率', 'smoothMotion'],
      ['精细阴影', 'highQualityShadows'],
    ],
    changed,
  );
  const mists = switches(
    options,
    [
      ['地雾', 'groundMist'],
      ['浓雾', 'thickFog'],
    ],
    changed,
  );
  // Found by position, so these two lines must follow the order of the labels above.
  mists[0].effect = 'groundMist';
  mists[1].effect = 'thickFog';
  return [fineness, antialiasing(choices, changed), [...styleChoice(options, changed), ...mists]];
}

function antialiasing({ bridge, options }: PanelChoices, changed: () => void): PanelControl[] {
  const { samples } = bridge.renderCapabilities();
  // Counts that the device lacks stay in the row as disabled buttons with a reason. With samples
  // of 0 and 4, the buttons for 2 and 8 are disabled.
  return [0, 2, 4, 8].map((count) => {
    const disabled = !samples.includes(count);
    return {
      label: count === 0 ? '抗锯齿关' : `${count}×`,
      pressed: options.antialias === count,
      disabled,
      title: disabled ? '当前图形设备不支持此采样级别' : undefined,
      press() {
        options.antialias = count;
        changed();
      },
    };
  });
}

/** A second press takes the style off. The mist was a style once, and is a switch of its own now. */
function styleChoice(options: RenderOptions, changed: () => void): PanelControl[] {
  const offered = Object.entries(styles).filter(([key]) => key !== 'mist');
  const labels = offered.map(([key, { label }]) => [label, key] as const);
  // What was stored may be any text.
  const chosen = Object.hasOwn(styles, options.renderStyle) ? options.renderStyle : 'none';
  return choice(labels, chosen, (key) => {
    // `chosen` is the style at the time the row was built. With 'damage' chosen, pressing it gives
    // 'none', and pressing another style switches straight to that one.
    options.renderStyle = chosen === key ? 'none' : key;
    changed();
  });
}

export function modelControls(choices: PanelChoices): PanelControl[] {
  const { bridge, options } = choices;
  // Three independent choices share this row, so one button in each can be pressed at the same
  // time.
  return [
    ...choice(
      [
        ['关闭残骸', 'off'],
        ['简单残骸', 'simple'],
        ['真实残骸', 'realistic'],
      ],
      options.wrecks,
      (value) => {
        options.wrecks = value;
        save(choices);
        bridge.wrecks();
      },
    ),
    ...choice(
      [
        ['基础', 'basic'],
        ['正常', 'low'],
      ],
      options.detail,
      (value) => {
        options.detail = value;
        bridge.detail();
      },
    ),
    {
      label: '真实',
      title: '模型待制作，当前不改变画面',
      pending: true,
      // No option is touched here, so the pressed model style stays as it was.
      press: () => bridge.notice('真实模型尚未制作，继续使用当前模型'),
      changesNothing: true,
    },
    ...choice(
      [
        ['高能效涂装', 'efficient'],
        ['塑料反光', 'plastic'],
        ['镜面表面', 'glass'],
        ['金属反光', 'metal'],
      ],
      options.material,
      (value) => {
        options.material = value;
        bridge.material(value);
      },
    ),
  ];
}

export function shadowControls({ bridge, options }: PanelChoices): PanelControl[] {
  return choice(
    [
      ['无', 'none'],
      ['地面暗影', 'ground'],
      ['实时光影', 'realtime'],
    ],
    options.shadows,
    (value) => {
      options.shadows = value;
      bridge.shadows(value);
    },
  );
}

export function effectControls({ bridge, options }: PanelChoices): PanelControl[] {
  // Pressed only while every listed effect is on, the main switch included; turning off smoke
  // alone releases it. A press turns all of them on and never off, so a second press leaves the
  // options as they are.
  const all: PanelControl = {
    label: '全部特效',
    pressed: EFFECTS.every(([, name]) => options[name]),
    press() {
      enableEffects(options);
      bridge.clearEffects();
    },
  };
  return [all, ...switches(options, EFFECTS, () => bridge.clearEffects())];
}

/**
 * Writes the options only; telling the bridge is left to the caller.
 */
export function enableEffects(options: RenderOptions): void {
  for (const [, name] of EFFECTS) options[name] = true;
}

export function fogControls({ bridge, options }: PanelChoices): PanelControl[] {
  const colors = choice(FOG_COLORS, options.fogColor, (color) => {
    options.fogColor = color;
    bridge.fogColor();
  });
  // `choice` keeps the order of its labels, so button i belongs to entry i: the first one, 白色,
  // gets '#ffffff'.
  return colors.map((control, i) => ({ ...control, color: FOG_COLORS[i][1] }));
}

function save({ options, device, storage }: PanelChoices): void {
  saveRenderOptions(options, device, storage);
}
