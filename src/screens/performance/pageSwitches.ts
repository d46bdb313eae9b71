import type { TextStorage } from '../../page/deviceStorage';
import { telemetryActive } from '../../page/telemetryActive';
import type { PanelChoices, PanelControl } from './panelControls';

// Two switches that the page remembers: hints over the battle, and the readouts along the lower edge.

const PROMPTS_OFF = 'orv-prompts-disabled';
const TELEMETRY = 'orv-telemetry-enabled';

/** Puts both as the player left them. */
export function restoreSwitches(storage: TextStorage): void {
  const telemetry = storage.getItem(TELEMETRY) !== '0';
  globalThis.OrvaneRiVoTelemetryEnabled = telemetry;
  document.body.classList.toggle('telemetry-disabled', !telemetry);
  document.body.classList.toggle('prompts-disabled', storage.getItem(PROMPTS_OFF) === '1');
}

export function promptControls({ storage }: PanelChoices): PanelControl[] {
  const { classList } = document.body;
  const off = classList.contains('prompts-disabled');
  return [
    {
      label: '关闭提示',
      pressed: off,
      press() {
        classList.toggle('prompts-disabled', !off);
        remember(storage, PROMPTS_OFF, !off);
        window.dispatchEvent(new CustomEvent('orv-prompts', { detail: off }));
      },
    },
  ];
}

export function telemetryControls({ storage }: PanelChoices): PanelControl[] {
  const on = telemetryActive();
  return [
    {
      label: '实时监测',
      pressed: on,
      press() {
        globalThis.OrvaneRiVoTelemetryEnabled = !on;
        remember(storage, TELEMETRY, !on);
        window.dispatchEvent(new CustomEvent('orv-telemetry-toggle', { detail: !on }));
      },
    },
  ];
}

/** A choice that can't be stored holds for as long as the page is open. */
function remember(storage: TextStorage, key: string, on: boolean): void {
  try {
    storage.setItem(key, on ? '1' : '0');
  } catch {}
}
