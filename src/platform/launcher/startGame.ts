import { element } from '../../page/pageElements';

/** Who wants to play. It may hold a password, so nothing keeps it. */
export interface LoginIntent {
  action: 'register' | 'select' | 'edit';
  name: string;
  password?: string;
  /** The name that is changed. */
  previous?: string;
  changePassword?: boolean;
  /** The device has logged in with it before. */
  remembered?: boolean;
}

export type LauncherTask = 'start' | 'update';

/** ms: an update may be large. */
const LAUNCH_ANSWER_MS = 180_000;
const BUTTONS = ['start', 'update'] as const;
const WORDS: Readonly<Record<LauncherTask, string>> = {
  start: '正在校验游戏内容',
  update: '正在校验平台更新',
};

/** Starts or updates by way of the app, or else of the service that has sent this page. */
export async function runTask(task: LauncherTask, intent: LoginIntent | null = null): Promise<void> {
  for (const id of BUTTONS) element(id, HTMLButtonElement).disabled = true;
  showError('');
  element('status').textContent = WORDS[task];
  try {
    const app = globalThis.OrvaneAndroid;
    if (app) {
      // The app says what comes of it, or leaves this page.
      if (intent) app.startWithAccount?.(JSON.stringify(intent));
      else if (task === 'start') app.startGame?.();
      else app.updatePlatform?.();
    } else if (location.protocol === 'file:') {
      location.href = '../offline/game/index.html';
    } else {
      await askService(task, task === 'start' ? { intent } : {});
    }
  } catch (error) {
    showOutcome((error as Error).message, true);
  }
}

/** Hosts call it as well. */
export function showOutcome(text: string, failed: boolean): void {
  for (const id of BUTTONS) element(id, HTMLButtonElement).disabled = false;
  element('status').textContent = failed ? '' : text;
  showError(failed ? text : '');
}

export function postToService(name: string, content?: object, signal?: AbortSignal): Promise<Response> {
  const body = content && JSON.stringify(content);
  const headers: Record<string, string> = { 'X-Orv-Platform': '1' };
  if (body) headers['Content-Type'] = 'application/json';
  return fetch(`./${name}`, { method: 'POST', headers, body, signal });
}

async function askService(task: LauncherTask, content: object): Promise<void> {
  const breaker = new AbortController();
  const timer = setTimeout(() => breaker.abort(), LAUNCH_ANSWER_MS);
  try {
    const [status, text] = await postToService(task, content, breaker.signal)
      .then(async (response) => [response.status, await response.text()] as const)
      .catch((cause) => {
        throw new Error('连接失败，请重试', { cause });
      });
    const answer: { url?: string; message?: string; error?: string } = JSON.parse(text) ?? {};
    if (status !== 200) throw new Error(answer.error || '操作失败');
    if (answer.url) location.replace(answer.url);
    else showOutcome(answer.message || '正在重启平台', false);
  } finally {
    clearTimeout(timer);
  }
}

function showError(text: string): void {
  const line = element('error');
  line.textContent = text;
  line.hidden = text === '';
}
