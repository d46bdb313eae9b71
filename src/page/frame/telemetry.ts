// @ts-nocheck Skeleton: the members are agreed, the code is being written.

export interface TelemetryValue {
  fps: number;
  cpuMs: number;
  p95: number;
  gpuMs: number | null;
}

export class Telemetry {
  value: TelemetryValue = { fps: 0, cpuMs: 0, p95: 0, gpuMs: null };
  rendered(): void {}
  /** True when a window of a second has closed and `value` is fresh. */
  record(ms: number): boolean {
    return false;
  }
  beginGPU(renderer: { getContext(): unknown } | null): void {}
  endGPU(): void {}
  disposeGPU(): void {}
}
