/*
 * Runs the mirror against a host and a browser storage made of plain variables. Each test begins
 * with openMirror on a page of the desktop host, which also installs the global function that
 * saves the account; the tests then set storage and the host's answer, and look at what was thrown
 * or sent.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { readModes } from './platformModes';
import { createPlatformPage } from './platformPage';
import { openMirror, savePreferences } from './preferenceMirror';

const ACCOUNT = 'orv-tactical-points-v1';
const HOST = `http://127.0.0.1/${'a'.repeat(48)}/?platformMode=online`;

const stored = new Map<string, string>();
const sent: object[] = [];
/**
 * Copied when a request is constructed, so it must be set before the call under test.
 */
let answer: [status: number, text: string];

beforeEach(() => {
  stored.clear();
  sent.length = 0;
  // Anything but 200 reads as no stored texts, so openMirror restores nothing into the emptied
  // storage.
  answer = [404, ''];
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, text: string) => stored.set(key, text),
  });
  // openMirror only adds listeners while it runs, so bare event targets are enough.
  vi.stubGlobal('document', new EventTarget());
  vi.stubGlobal('window', new EventTarget());
  vi.stubGlobal(
    'XMLHttpRequest',
    class {
      status = answer[0];
      responseText = answer[1];
      open() {}
      setRequestHeader() {}
      send(text: string | null) {
        // Reading sends null and leaves no trace; only changes are recorded.
        if (text) sent.push(JSON.parse(text));
      }
    },
  );
  openMirror(createPlatformPage(readModes(new URL(HOST))));
});
afterEach(() => vi.unstubAllGlobals());

test.each([
  { account: 'rich', status: 200, text: `{"${ACCOUNT}": "rich"}`, saved: true },
  { account: 'rich', status: 200, text: `{"${ACCOUNT}": "poor"}`, saved: false },
  { account: null, status: 200, text: '{}', saved: true },
  { account: null, status: 500, text: '', saved: false },
])('the account $account counts as saved: $saved, when the host answers $status $text', (row) => {
  // Without an account the page sends null, and a host answering {} has dropped it: both sides
  // compare as null, which counts as saved. Status 500 gives no texts at all, so the same null
  // account fails.
  if (row.account) stored.set(ACCOUNT, row.account);
  answer = [row.status, row.text];
  const save = () => globalThis.OrvSaveTerminalPreferences?.(true);
  if (row.saved) expect(save).not.toThrow();
  else expect(save).toThrow('终端金币保存失败');
});

test('only a host that answers at once gets the account with every choice', () => {
  stored.set(ACCOUNT, 'rich').set('orvane-player-name-v1', '小红');
  // Not synchronous by default, so the account is left out here; the app below answers within the
  // call and gets it.
  savePreferences(createPlatformPage(readModes(new URL(HOST))));
  expect(sent).toEqual([{ 'orvane-player-name-v1': '小红' }]);
  // push returns the new length, which is never 0, so the expression yields the text that the
  // caller parses as the answer.
  vi.stubGlobal('OrvaneAndroid', { preferences: (text: string) => sent.push(JSON.parse(text)) && text });
  savePreferences(createPlatformPage(readModes(new URL(HOST))));
  expect(sent[1]).toEqual({ 'orvane-player-name-v1': '小红', [ACCOUNT]: 'rich' });
});
