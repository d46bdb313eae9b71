/** Speech becomes text, where the browser can do that. */
export interface Dictation {
  toggle(): void;
  stop(): void;
}

export interface SpeechEvents {
  take(text: string): void;
  failed(): void;
  /** Also after a failure. */
  ended(): void;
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
  let stopRunning: (() => void) | null = null;
  return {
    stop: () => stopRunning?.(),
    toggle() {
      if (stopRunning) {
        // Only asks for the end. `stopRunning` stays set until `ended` clears it, so another press
        // meanwhile doesn't begin a second recognition.
        stopRunning();
        return;
      }
      stopRunning = hearOnce({
        take,
        failed: () => report('语音输入未识别，请使用键盘输入'),
        ended() {
          stopRunning = null;
        },
      });
      // Null means that the browser has no recognition: `hearOnce` then returns before it starts
      // anything.
      if (!stopRunning) report('当前浏览器不支持系统语音转文字');
    },
  };
}

/** Listens until the player has said something. Answers what ends it, or nothing where the browser can't listen. */
export function hearOnce({ take, failed, ended }: SpeechEvents): (() => void) | null {
  const Maker = recognitionMaker();
  if (!Maker) return null;
  const recognition = new Maker();
  recognition.lang = 'zh-CN';
  recognition.interimResults = false;
  // Takes the first wording of the first result; without one, `take` gets an empty string.
  recognition.onresult = ({ results }) => take(results[0]?.[0]?.transcript ?? '');
  recognition.onend = ended;
  // The browser fires `end` after an error too, so `ended` runs twice and has to bear that. It
  // comes before `failed`, so the listening already counts as over when the failure is told.
  recognition.onerror = () => {
    ended();
    failed();
  };
  recognition.start();
  return () => recognition.stop();
}

function recognitionMaker(): RecognitionMaker | undefined {
  // Some browsers know the constructor only under its prefixed name. Without either the result is
  // undefined, and `hearOnce` answers null.
  const { SpeechRecognition, webkitSpeechRecognition } = globalThis as Record<string, unknown>;
  return (SpeechRecognition ?? webkitSpeechRecognition) as RecognitionMaker | undefined;
}
