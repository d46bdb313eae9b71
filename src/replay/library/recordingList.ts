import { element } from '../../page/pageElements';
import { setText } from '../../page/writeChanges';
import type { RecordingMeta } from '../recordingTypes';
import { readBattleFile, writeBattleFile } from './battleFiles';
import { download } from './downloads';
import { attempt, type Library, showStatus } from './libraryState';
import { detailLine, nameLine } from './recordingTexts';
import { watch } from './replaySession';
import { scoreRows, scoreTable } from './scoreTable';

export async function renderList(library: Library): Promise<void> {
  const recordings = await library.archive.list();
  element('deleteHistory', HTMLButtonElement).disabled = recordings.every(({ recording }) => recording);
  setText(element('historyTitle'), `本地回看 · ${recordings.length} 局`);
  const rows = recordings.map((meta) => rowOf(library, meta));
  element('historyList').replaceChildren(...(rows.length > 0 ? rows : ['暂无战局']));
}

function rowOf(library: Library, meta: RecordingMeta): HTMLElement {
  const row = document.createElement('article');
  row.className = 'history-row';
  const name = document.createElement('strong');
  name.textContent = nameLine(meta);
  const details = document.createElement('p');
  details.textContent = detailLine(meta);
  const buttons = document.createElement('div');
  const add = (text: string, work: () => unknown, disabled = false) => {
    const button = document.createElement('button');
    button.type = 'button';
    button.textContent = text;
    button.disabled = disabled;
    button.onclick = () => attempt(library, work);
    buttons.append(button);
  };
  add('删除', () => deleteRecordings(library, meta.id, '删除这局回看？'), meta.recording);
  add('查看战绩', () => showScore(library, meta));
  add('导出', () => exportBattle(library, meta));
  add('回看', () => watch(library, meta), meta.parts.length === 0);
  row.append(name, details, buttons);
  return row;
}

export function deleteAll(library: Library): Promise<void> {
  return deleteRecordings(library, '*', '删除全部已保存的回看？正在记录的战局不受影响。');
}

async function deleteRecordings(library: Library, id: string, question: string): Promise<void> {
  if (library.busy || !confirm(question)) return;
  library.busy = true;
  try {
    await library.archive.remove(id);
    await renderList(library);
    showStatus('');
  } finally {
    library.busy = false;
  }
}

function showScore({ bridge }: Library, meta: RecordingMeta): void {
  element('historyScore').replaceChildren(scoreTable(scoreRows(meta, bridge.model)));
  element('historyDetails', HTMLDialogElement).showModal();
}

export function exportBattle(library: Library, meta: RecordingMeta): Promise<void> {
  return oneFile(library, '正在导出战局…', async () => {
    const file = await library.archive.export(meta);
    download(writeBattleFile(file), `orvane-battle-${meta.id}.json`);
  });
}

/** The chooser is emptied first, so that the same file can be chosen again. */
export async function importChosenFile(library: Library): Promise<void> {
  const chooser = element('battleFile', HTMLInputElement);
  const file = chooser.files?.[0];
  chooser.value = '';
  if (!file) return;
  await oneFile(library, '正在导入战局…', async () => {
    await library.archive.import(await readBattleFile(file));
    await renderList(library);
  });
}

/** An impatient second press must not begin the same again. */
async function oneFile(library: Library, progress: string, work: () => Promise<void>): Promise<void> {
  if (library.filing) return;
  library.filing = true;
  const save = element('replaySave', HTMLButtonElement);
  const label = save.textContent;
  save.disabled = true;
  save.textContent = progress;
  showStatus(progress, true);
  try {
    await work();
    showStatus('');
  } finally {
    library.filing = false;
    save.disabled = false;
    save.textContent = label;
  }
}
