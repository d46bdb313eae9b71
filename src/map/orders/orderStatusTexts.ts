/*
 * Words the status line for each kind of result that a map order can have, apart from 'ignored',
 * which the caller handles itself. Nothing is changed here: the texts are put together from the
 * result and from the state as it stands after the order, so the order must be carried out first.
 */
import { FIRE_ZONES } from '../../battle/orders/markFireZones';
import { COMMANDS } from '../../battle/state/battleTables';
import { stats } from '../../battle/state/forces';
import type { SeenBattle } from '../../page/seenBattle';
import type { MapClickResult } from '../../records/battleTypes';
import { eraLabel } from '../../rules/combat/factionTables';
import { regimentName } from '../commands/regimentName';

/** What the status line says about an order that was taken: title and text. */
export function orderStatus(
  state: SeenBattle,
  result: Exclude<MapClickResult, { kind: 'ignored' }>,
): [title: string, text: string] {
  // There is no default case, so under strict null checks a new kind of result without a text
  // fails to compile.
  switch (result.kind) {
    case 'deployment_target':
      return ['目标已记录', `剩余${result.remaining}个目标`];
    case 'deployment_complete':
      return ['开战 Kardel', 'Battle begins · 战略目标全部就绪'];
    case 'formation':
      return ['目标确认', formationText(state, result.id, result.near)];
    case 'formations': {
      // Command and option are the player's current choice, one text for the whole group, while a
      // single regiment is described by its own stored order.
      const { command, option } = state;
      return ['目标确认', `${result.orders.length}个兵团 · ${COMMANDS[command].label} / ${option}`];
    }
    case 'joint_defense':
      return [`${eraLabel(result.era)}联合防线`, `${result.count}个兵团 · 纵向分段布防`];
    case 'fire_point':
      // The result carries what is left, the text shows what is done: with 3 zones and 1 remaining
      // it reads 2/3.
      return ['火力选区', `已记录 ${FIRE_ZONES - result.remaining}/${FIRE_ZONES}`];
    case 'fire_duplicate':
      return ['火力选区', `该点已记录 · 保持 ${result.count}/${FIRE_ZONES}`];
    case 'fire_complete':
      return [
        '火力任务',
        `每年代3区持续齐射 · ${stats(state).artillery > 0 ? '火炮就绪' : '等待火炮团抵达'}`,
      ];
    case 'rocket_batch': {
      const stage = result.queued ? '准备发射（2秒内）' : '齐射中';
      return ['火箭炮', `${result.id}${stage} · 剩余${result.remaining}个目标`];
    }
    case 'recon':
      return ['侦察支援', '运输机已出发 · 20名侦察狙击手'];
    case 'recon_unavailable':
      return ['侦察支援', '可用次数不足 · 等待恢复'];
    case 'rocket_queued':
      return ['火箭炮', '目标已记录 · 2秒内开始发射'];
    case 'rocket_unavailable':
      return ['火箭炮', '发射车不可用'];
  }
}

function formationText({ formations }: SeenBattle, id: string, near: boolean): string {
  const formation = formations.find((candidate) => candidate.id === id);
  // An id that is no longer among the regiments leaves the text empty instead of failing; the
  // title still shows.
  if (!formation) return '';
  const task = `${COMMANDS[formation.orderTask].label} / ${formation.orderShape}`;
  return `${formation.era === '2030' ? '新战备 · ' : ''}${regimentName(formation)} · ${task}${near ? ' · 就地调整' : ''}`;
}
