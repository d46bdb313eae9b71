/*
 * Turns the state of one laboratory into its glyph on the map and, for team 0, its row in the
 * research list. Both take their numbers from the same labProgress result, so bar, arc and texts
 * belong to one moment. The map side also depends on visibility and zoom; the list side does not.
 */
import { LAB_BUILD_SECONDS, LAB_HEALTH, RESEARCH_SECONDS } from '../../battle/state/battleTables';
import { renderVisibility } from '../../map/fog/renderVisibility';
import { element } from '../../page/pageElements';
import type { BattlePage } from '../../page/pageState';
import { fogOwn } from '../../page/presentation/fogViews';
import { type LabProgress, labProgress } from '../../page/presentation/labProgress';
import { setAttr, setStyle, setText } from '../../page/writeChanges';
import type { Lab } from '../../records/battleTypes';

/** Refreshes a laboratory on the map and, when it is the player's, in the research list. */
export function updateLabRow(page: BattlePage, lab: Lab, compact: boolean): void {
  const progress = labProgress(lab);
  const visible = fogOwn(page.state, lab) || renderVisibility(page)(lab);
  drawGlyph(lab, progress, visible, compact);
  // Only team 0 has its value and progress bar filled in; for other teams the work ends with the
  // glyph.
  if (lab.team !== 0) return;
  setText(element(`value-${lab.id}`), researchValue(lab, progress));
  setStyle(element(`progress-${lab.id}`), 'width', `${percent(progress)}%`);
}

/**
 * Counts down what is left, rounded up: 90.5 s of research leave 269.5, shown as "270s". A
 * finished laboratory shows its health instead, 749.2 as "750/1200".
 */
export function mapLabel(lab: Lab, { complete, built }: LabProgress): string {
  if (lab.status === 'building') return `施工 ${Math.floor(lab.build)}/${LAB_BUILD_SECONDS}s`;
  if (built && complete) return `${Math.ceil(lab.health)}/${LAB_HEALTH}`;
  if (built) return `${Math.ceil(RESEARCH_SECONDS - lab.research)}s`;
  return lab.status === 'destroyed' ? '已摧毁' : '工程队前往';
}

/**
 * Counts up, rounded down: the same 90.5 s read "90/360s" here. An interruption is tested first
 * and hides every other state.
 */
export function researchValue(lab: Lab, { complete, built }: LabProgress): string {
  if (lab.hold > 0) return '研究中断';
  if (lab.status === 'building') return `${Math.floor(lab.build)}/${LAB_BUILD_SECONDS}s`;
  if (built && complete) return `${Math.ceil(lab.health)}/${LAB_HEALTH}`;
  if (built) return `${Math.floor(lab.research)}/${RESEARCH_SECONDS}s`;
  if (lab.status === 'destroyed') return '已摧毁';
  return lab.status === 'waiting' ? '待派遣' : '前往中';
}

function drawGlyph(lab: Lab, progress: LabProgress, visible: boolean, compact: boolean): void {
  const glyph = document.getElementById(`lab-${lab.id}`);
  // A built laboratory out of sight is drawn as a foundation, so the map does not give away its
  // progress.
  const roofed = progress.built && visible;
  showPart(glyph, '.lab-roof', roofed);
  showPart(glyph, '.foundation', !roofed);
  const arc = glyph?.querySelector('.progress-arc');
  // The dash is the percentage against a gap of 100; out of sight it is 0, an empty arc.
  if (arc) setAttr(arc, 'stroke-dasharray', `${visible ? percent(progress) : 0} 100`);
  const label = glyph?.querySelector('.lab-label');
  const brief = compact || !visible;
  // Out of sight the label drops its status for the same reason as the roof.
  if (label) setText(label, brief ? lab.label : `${lab.label} · ${mapLabel(lab, progress)}`);
}

/** In tenths, or a long research would be a change at every pass. */
function percent({ ratio }: LabProgress): number {
  // 90.5 of 360 s is a ratio of 0.2514, which becomes 25.1.
  return Math.round(ratio * 1000) / 10;
}

function showPart(glyph: Element | null, selector: string, shown: boolean): void {
  const part = glyph?.querySelector(selector);
  if (part) setAttr(part, 'display', shown ? 'inline' : 'none');
}
