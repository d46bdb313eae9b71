/** Speech becomes text, where the browser can do that. */
export interface Dictation {
  toggle(): void;
  stop(): void;
}

interface Recognition {
  lang: string;
  interimResults: boolean;
  onresult: ((event: { results: ArrayLike<ArrayLike<{ transcript: string }>> }) => void) | null;
  onend: (() => void) | null;
  onerror: (() => void) | null;
  start(): void;
  stop(): void;
}

type RecognitionMaker = new () => Recognition;

export function createDictation(report: (text: string) => void, take: (text: string) => void): Dictation {
  // Null while idle. It stays set after `stop` until the browser reports the end, so a toggle in
  // between stops again instead of starting a second recognition.
  let running: Recognition | null = null;
  const stop = () => running?.stop();
  return {
    stop,
    toggle() {
      if (running) {
        stop();
        return;
      }
      const Maker = recognitionMaker();
      if (!Maker) {
        report('当前浏览器不支持系统语音转文字');
        return;
      }
      const recognition = new Maker();
      running = recognition;
      recognition.lang = 'zh-CN';
      recognition.interimResults = false;
      // Takes the first reading of the first result; without one, `take` gets an empty text.
      recognition.onresult = ({ results }) => take(results[0]?.[0]?.transcript ?? '');
      recognition.onend = () => {
        running = null;
      };
      recognition.onerror = () => {
        // Cleared before the report, so that a toggle from within `report` would start anew.
        running = null;
        report('语音输入未识别，请使用键盘输入');
      };
      recognition.start();
    },
  };
}

function recognitionMaker(): RecognitionMaker | undefined {
  // Some browsers only have the prefixed name. Where neither exists this is undefined, which
  // `toggle` reports.
  const { SpeechRecognition, webkitSpeechRecognition } = globalThis as Record<string, unknown>;
  return (SpeechRecognition ?? webkitSpeechRecognition) as RecognitionMaker | undefined;
}
