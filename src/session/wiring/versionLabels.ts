import { element } from '../../page/pageElements';

const RELEASE = '版本号 0.99';

export function showVersion(): void {
  element('launchVersion').textContent = versionLabel(location);
  element('launchDevice').textContent = deviceLabel(globalThis.OrvaneAndroid?.deviceLabel?.() ?? '');
}

/** The build stands in the address: as a parameter, or as the folder that a host serves it from. */
export function versionLabel({ search, pathname }: Pick<Location, 'search' | 'pathname'>): string {
  const folder = /\/(v\d+[\w-]*)/.exec(pathname)?.[1] ?? '';
  const tag = new URLSearchParams(search).get('gameVersion') ?? folder;
  const build = /^v\d+/.exec(tag)?.[0];
  return build ? `${RELEASE} ${build}` : RELEASE;
}

function deviceLabel(device: string): string {
  const label = device.replace('+', ' ');
  return label ? `· 内测号 ${label}` : '· 内测号';
}
