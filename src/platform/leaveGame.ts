import { findElement } from '../page/pageElements';
import { leaveDeployment } from './deploymentHandover';
import type { PlatformPage } from './platformPage';
import { savePreferences } from './preferenceMirror';

/**
 * Goes on in the build that the world service speaks with, with all that the player has chosen; `world` also opens its
 * lobby. `recover`: the host has found the service where this page couldn't.
 */
export function goOnline(platform: PlatformPage, world: boolean, recover = false): void {
  savePreferences(platform, true);
  leaveDeployment(platform);
  const { channel, nativeWindows } = platform.modes;
  const app = globalThis.OrvaneAndroid;
  if (app?.goOnline) {
    app.goOnline(world);
    return;
  }
  const parameters = new URLSearchParams({ channel, mode: 'online' });
  if (world) parameters.set('world', '1');
  if (recover && nativeWindows) parameters.set('recover', '1');
  open(platform, `${nativeWindows ? '/play' : '/game/'}?${parameters}`);
}

/** Back to the launcher. */
export function returnPlatform(platform: PlatformPage): void {
  savePreferences(platform, true);
  const { OrvaneAndroid: app, OrvScreenHost: shell } = globalThis;
  const { channel, nativeWindows } = platform.modes;
  if (app?.returnPlatform) app.returnPlatform();
  else if (nativeWindows) open(platform, '/api/platform/return');
  else if (shell?.returnPlatform) shell.returnPlatform();
  else open(platform, `/game/?channel=${channel}`);
}

/** Ends the game; a browser may keep its window all the same. */
export async function exitPlatform(platform: PlatformPage): Promise<void> {
  savePreferences(platform, true);
  const app = globalThis.OrvaneAndroid;
  if (app?.exitPlatform) {
    app.exitPlatform();
  } else if (platform.modes.nativeWindows) {
    const headers = { 'X-Orv-Platform': '1' };
    await fetch('/api/platform/exit', { method: 'POST', headers }).catch(() => {
      // Whoever would end the game has ended already.
    });
    const line = findElement('launchSubtitle');
    if (!line) return;
    line.textContent = '可以关闭此窗口了';
    line.hidden = false;
  } else {
    window.close();
    if (!window.closed) returnPlatform(platform);
  }
}

/** A folder has no other pages: the player would end in an error of his browser. */
function open({ modes }: PlatformPage, address: string): void {
  if (!modes.fromFolder) location.assign(address);
}
