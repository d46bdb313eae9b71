/** Who serves the page, and what that means for it. Read once from its address. */
export interface PlatformModes {
  /** There is no service to ask: the player has chosen so, or the page was opened from a folder. */
  readonly offline: boolean;
  /** A folder has no other pages and no services: nothing may lead away from the game. */
  readonly fromFolder: boolean;
  /** The desktop host serves the page from this machine. */
  readonly nativeWindows: boolean;
  /** There is a launcher to go back to. */
  readonly hasLauncher: boolean;
  readonly channel: 'mobile' | 'desktop';
  /** The build of this page. */
  readonly version: string;
}

/** The desktop host serves the package below a folder of this form. */
const HOST_FOLDER = /^\/[0-9a-f]{48}\//;

export function readModes({
  protocol,
  hostname,
  pathname,
  search,
}: Pick<Location, 'protocol' | 'hostname' | 'pathname' | 'search'>): PlatformModes {
  const parameters = new URLSearchParams(search);
  const mode = parameters.get('platformMode');
  const fromFolder = protocol === 'file:';
  return {
    offline: fromFolder || mode === 'offline',
    fromFolder,
    nativeWindows: hostname === '127.0.0.1' && HOST_FOLDER.test(pathname) && mode !== null,
    hasLauncher: !fromFolder && mode !== null,
    channel: parameters.get('android') === '1' ? 'mobile' : 'desktop',
    version: parameters.get('gameVersion') ?? pathname.split('/')[3] ?? '',
  };
}
