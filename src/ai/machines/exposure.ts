import { isMachine, spec } from './machineCatalogue';

/** The factor on the chance that an aimed shot hits; the first rule that applies gives it. */
export function exposure(target: { modernRole?: string }): number {
  if (!isMachine(target)) return 1;
  const { modernRole: role, machinePatrol: job } = target;
  const frog = role === 'frog';
  if (frog && job?.mark && !job.marked) return 0.15;
  if (role === 'crawler') return spec(target).exposure;
  if (role === 'combat_drone' && target.bombRun) return 0.15;
  if (frog && target.jumpHeight) return 0.05;
  if ((frog || role === 'ball') && target.posture === 'prone') return 0.08;
  if (frog && job?.stage === 'outbound') return 0.05;
  return spec(target).exposure;
}
