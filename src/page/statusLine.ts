/*
 * Joins a tag and a text into one line, leaves it on the map shell's dataset and shows it as a
 * battle notice, sorted by keywords unless the caller names a category.
 */
import { mentions, type NoticeCategory, showBattleNotice } from './notices';
import { element } from './pageElements';
import type { BattlePage } from './pageState';

const FAILURES = ['失败', '战败', '不足', '不可用', '未下令', '停止', '断线', '断开'];
const TURNS = ['胜利', '开战', '加入', '就绪'];
const ORDERS = ['指令', '目标', '火力', '火箭', '侦察', '取消', '编组', '部署'];

/** Reports what came of something that the player did. */
export function status(
  page: BattlePage,
  tag: string,
  text: string,
  category = statusCategory(tag, text),
): void {
  const line = `${tag} · ${text}`;
  element('mapShell').dataset.status = line;
  showBattleNotice(page, line, category);
}

function statusCategory(tag: string, text: string): NoticeCategory {
  // Failures come first and are sought in the text too: tag '部署' with text '兵力不足' gives 'warning',
  // not 'order'.
  if (mentions(tag + text, FAILURES)) return 'warning';
  if (mentions(tag, TURNS)) return 'battle';
  return mentions(tag, ORDERS) ? 'order' : 'info';
}
