import type { ModernTickApi } from '../battleServices';
import type { MachineTargets } from './machineTargets';

/** What all machines of one tick share. */
export interface MachinePass {
  api: ModernTickApi;
  targets: MachineTargets;
  /** Seconds since the last tick. */
  dt: number;
  /** Whether any formation evades. Mostly none does, and no machine need ask whether its own one does. */
  evading: boolean;
}
