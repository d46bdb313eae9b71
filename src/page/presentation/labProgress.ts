import { LAB_BUILD_SECONDS, LAB_HEALTH, RESEARCH_SECONDS } from '../../battle/state/battleTables';
import type { Lab } from '../../records/battleTypes';

export interface LabProgress {
  /** Research done; from then on only its health counts. */
  complete: boolean;
  built: boolean;
  /** 0 to 1 of whatever the laboratory is busy with. */
  ratio: number;
}

export function labProgress(lab: Lab): LabProgress {
  const complete = lab.status === 'destroyed' || lab.research >= RESEARCH_SECONDS;
  const built = lab.status === 'researching';
  let ratio = 0;
  if (complete) ratio = lab.health / LAB_HEALTH;
  else if (lab.status === 'building') ratio = lab.build / LAB_BUILD_SECONDS;
  else if (built) ratio = lab.research / RESEARCH_SECONDS;
  return { complete, built, ratio };
}
