import { element } from '../../page/pageElements';

const DIALOGS = `
<dialog id="historyDialog" class="list-dialog" aria-labelledby="historyTitle">
  <header>
    <h2 id="historyTitle">本次战局</h2>
    <button id="deleteHistory" type="button" disabled>删除全部回看</button>
    <button type="button" data-close-dialog="historyDialog">关闭</button>
  </header>
  <div class="history-tools">
    <button id="importBattle" type="button">导入战局</button>
    <input id="battleFile" type="file" accept=".json,.gz" hidden />
  </div>
  <p id="historyStatus" role="status"></p>
  <div id="historyList" class="history-list"></div>
</dialog>
<dialog id="historyDetails" class="list-dialog" aria-labelledby="historyDetailsTitle">
  <header>
    <h2 id="historyDetailsTitle">战绩对比</h2>
    <button type="button" data-close-dialog="historyDetails">关闭</button>
  </header>
  <div id="historyScore"></div>
</dialog>`;

const BAR = `
<div id="replayControls" role="group" aria-label="回放" hidden>
  <button id="replayPlay" type="button">暂停</button>
  <span id="replayClock">0:00</span>
  <input id="replaySeek" type="range" min="0" max="0" step="0.1" value="0" aria-label="回放进度" />
  <select id="replayCamera" aria-label="回放视角">
    <option value="free">自由视角</option>
    <option value="original">原视角</option>
    <option value="event">事件视角</option>
    <option value="map">全图</option>
  </select>
  <div class="replay-fog-modes" role="group" aria-label="回看迷雾">
    <label><input id="replayOwnFog" type="checkbox" checked />我方迷雾</label>
    <label><input id="replayEnemyFog" type="checkbox" />对方迷雾</label>
  </div>
  <button id="replaySave" type="button">保存战局</button>
  <select id="replayVideoCamera" aria-label="视频视角">
    <option value="original">按原视角录制</option>
    <option value="free">按本次视角录制</option>
    <option value="map">用全图录制</option>
  </select>
  <button id="replayVideo" type="button">录制视频</button>
  <button id="replayExit" type="button">退出回看</button>
</div>`;

export function addMarkup(): void {
  document.body.insertAdjacentHTML('beforeend', DIALOGS);
  element('mapShell').insertAdjacentHTML('beforeend', BAR);
}
