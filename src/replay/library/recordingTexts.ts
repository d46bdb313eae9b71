import type { BattleModel } from '../../battle/battleModel';
import type { Team } from '../../records/battleTypes';
import { get } from '../../rules/battlefield/mapThemes';
import { isForPlayers } from '../../rules/reasonOf';
import type { RecordingMeta } from '../recordingTypes';

const KB = 1024;
const MB = 1024 * 1024;

/** Minutes without a limit and without padding: 0:00, 12:05, 75:03. */
export function duration(seconds: number): string {
  const whole = Math.floor(seconds);
  return `${Math.floor(whole / 60)}:${String(whole % 60).padStart(2, '0')}`;
}

export function sizeText(bytes: number | null | undefined): string {
  if (typeof bytes !== 'number') return '未知';
  if (bytes >= MB) return `${(bytes / MB).toFixed(2)} MB`;
  if (bytes >= KB) return `${(bytes / KB).toFixed(1)} KB`;
  return `${bytes} B`;
}

/** The side that won; null for a draw, nothing without a result. */
export function winnerOf({ result }: RecordingMeta): Team | null | undefined {
  if (!result) return undefined;
  const winner = result.winner ?? { victory: 0, defeat: 1, draw: null }[result.outcome ?? 'draw'];
  return winner === 0 || winner === 1 ? winner : null;
}

export function nameLine(meta: RecordingMeta): string {
  const origin = meta.external ? '外部战局 · ' : meta.hosted ? '托管局 · ' : '';
  return `${origin}${meta.player || '己方'} / ${meta.opponent || '电脑'}`;
}

export function detailLine(meta: RecordingMeta): string {
  const parts = [
    get(meta.mapId).label,
    duration(meta.duration),
    statusText(meta),
    outcomeText(meta),
    `本地回看 ${sizeText(meta.storedBytes)}`,
  ];
  if (meta.incomplete) parts.push(`记录不完整${isForPlayers(meta.error ?? '') ? `：${meta.error}` : ''}`);
  return parts.join(' · ');
}

/** What the player hears of a failure. A cause that says nothing to him stands in the console. */
export function failureText(error: unknown): string {
  const { message } = error as Error;
  if (isForPlayers(message)) return message;
  console.warn('回看', error);
  return '未能完成，请重试';
}

/** A decided battle keeps its outcome as its status, which is no word of the player's language. */
export function statusText({ status }: RecordingMeta): string {
  return ['victory', 'defeat', 'draw'].includes(status) ? '已结束' : status;
}

function outcomeText(meta: RecordingMeta): string {
  const winner = winnerOf(meta);
  if (winner === undefined) return '无胜负';
  return winner === null ? '平局' : winner === 0 ? '胜利' : '失败';
}

export function factionLabel({ FACTIONS }: Pick<BattleModel, 'FACTIONS'>, id: string | null): string {
  return FACTIONS.find((faction) => faction.id === id)?.label ?? id ?? '未知';
}
