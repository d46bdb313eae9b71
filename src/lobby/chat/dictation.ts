import { hearOnce } from '../../network/world/dictation';

/** Speech that becomes text. One at a time for all places of a lobby where one can write. */
export interface Dictation {
  toggle(button: HTMLElement, input: HTMLInputElement): void;
  stop(): void;
}

export function createDictation(report: (text: string) => void): Dictation {
  let running: { stop(): void; button: HTMLElement } | null = null;
  const forget = () => {
    if (running) delete running.button.dataset.active;
    running = null;
  };
  const stop = () => {
    const last = running;
    forget();
    last?.stop();
  };
  return {
    stop,
    toggle(button, input) {
      if (running) {
        stop();
        return;
      }
      // One that was stopped ends later, when another may be under way.
      const isCurrent = () => running?.stop === end;
      const end = hearOnce({
        take(text) {
          input.value += text;
          input.focus();
        },
        failed: () => report('语音输入未识别，请重试或使用键盘'),
        ended: () => isCurrent() && forget(),
      });
      if (!end) {
        report('当前浏览器不支持系统语音转文字，请使用键盘输入');
        return;
      }
      running = { stop: end, button };
      button.dataset.active = 'true';
    },
  };
}
