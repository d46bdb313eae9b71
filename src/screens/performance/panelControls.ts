import type { TextStorage } from '../../page/deviceStorage';
import type { ControlsBridge } from '../../page/handles/panelHandles';
import type { DeviceTier, RenderOptions } from '../../page/renderOptions';
import type { CollisionMode } from '../../records/battleTypes';

/** What the switches of the performance panel read and change. */
export interface PanelChoices {
  readonly bridge: ControlsBridge;
  readonly options: RenderOptions;
  readonly device: DeviceTier;
  readonly storage: TextStorage;
  /** For battles to come; each fresh one starts with these. */
  collision: CollisionMode;
  sightBlocking: boolean;
  /** The 3D view is being switched on or off. */
  switching3D: boolean;
}

/** One button of the panel. */
export interface PanelControl {
  label: string;
  title?: string;
  /** Absent on a button that has no state. */
  pressed?: boolean;
  /** This device can't do it. */
  disabled?: boolean;
  /** There is nothing behind it yet; a press says so. */
  pending?: boolean;
  /** The colour that it stands for. */
  color?: string;
  effect?: string;
  press(): void | Promise<void>;
  /** The panel need not be drawn anew after a press. */
  changesNothing?: boolean;
}

type Labels<Value> = readonly (readonly [label: string, value: Value])[];

/** Buttons of which one is pressed. */
export function choice<Value extends string>(
  labels: Labels<Value>,
  chosen: Value | null,
  choose: (value: Value) => void,
): PanelControl[] {
  return labels.map(([label, value]) => ({
    label,
    pressed: value === chosen,
    press: () => choose(value),
  }));
}

/** Names of what is on or off. */
type SwitchName = {
  [Name in keyof RenderOptions]: RenderOptions[Name] extends boolean ? Name : never;
}[keyof RenderOptions];

/** Buttons that are pressed each for itself. */
export function switches(
  options: RenderOptions,
  labels: Labels<SwitchName>,
  changed: () => void,
): PanelControl[] {
  return labels.map(([label, name]) => ({
    label,
    pressed: options[name],
    press() {
      options[name] = !options[name];
      changed();
    },
  }));
}
