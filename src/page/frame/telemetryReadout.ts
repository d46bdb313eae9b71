// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { BattlePage } from '../pageState';

export function telemetryActive(): boolean {
  return globalThis.OrvaneRiVoTelemetryEnabled !== false;
}

export function updateTelemetry(page: BattlePage): void {}

/** Listens for the readouts being switched on or off. */
export function installTelemetrySwitch(page: BattlePage): void {}
