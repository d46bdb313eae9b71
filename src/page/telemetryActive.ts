declare global {
  /** The live readouts; on unless it is exactly false. */
  var OrvaneRiVoTelemetryEnabled: boolean | undefined;
}

/** Whether the player wants the live readouts. What he doesn't see isn't measured either. */
export function telemetryActive(): boolean {
  return globalThis.OrvaneRiVoTelemetryEnabled !== false;
}
