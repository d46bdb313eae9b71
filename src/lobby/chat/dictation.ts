/** Speech that becomes text. One at a time for all places of a lobby where one can write. */
export interface Dictation {
  toggle(button: HTMLElement, input: HTMLInputElement): void;
  stop(): void;
}

/** As browsers offer it; not all do, and types know nothing of it. */
interface Recognizer {
  lang: string;
  interimResults: boolean;
  maxAlternatives: number;
  onresult: ((event: { results: ArrayLike<ArrayLike<{ transcript: string }>> }) => void) | null;
  onend: (() => void) | null;
  onerror: (() => void) | null;
  start(): void;
  stop(): void;
}

type Recognition = new () => Recognizer;

export function createDictation(report: (text: string) => void): Dictation {
  let running: { recognizer: Recognizer; button: HTMLElement } | null = null;
  const forget = (recognizer: Recognizer) => {
    if (running?.recognizer !== recognizer) return;
    delete running.button.dataset.active;
    running = null;
  };
  const stop = () => {
    if (!running) return;
    const { recognizer } = running;
    forget(recognizer);
    recognizer.stop();
  };
  return {
    stop,
    toggle(button, input) {
      const Recognition = findRecognition();
      if (!Recognition) {
        report('当前浏览器不支持系统语音转文字，请使用键盘输入');
        return;
      }
      if (running) {
        stop();
        return;
      }
      const recognizer = new Recognition();
      Object.assign(recognizer, { lang: 'zh-CN', interimResults: false, maxAlternatives: 1 });
      recognizer.onresult = ({ results }) => {
        input.value += results[0]?.[0]?.transcript ?? '';
        input.focus();
      };
      recognizer.onend = () => forget(recognizer);
      recognizer.onerror = () => {
        forget(recognizer);
        report('语音输入未识别，请重试或使用键盘');
      };
      running = { recognizer, button };
      button.dataset.active = 'true';
      recognizer.start();
    },
  };
}

function findRecognition(): Recognition | undefined {
  const page = globalThis as { SpeechRecognition?: Recognition; webkitSpeechRecognition?: Recognition };
  return page.SpeechRecognition ?? page.webkitSpeechRecognition;
}
