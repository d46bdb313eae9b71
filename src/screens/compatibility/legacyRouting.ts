/** Browsers before this version can't run the game page. */
const OLDEST_ENGINE = 85;

interface PageAddress {
  pathname: string;
  /** As the address has it, with its question mark. */
  search: string;
}

/** The page to go to instead of this one, or null where this one serves. */
export function legacyAddress(address: PageAddress, userAgent: string): string | null {
  if (isLegacyPage(address) || !needsLegacyPage(address, userAgent)) return null;
  return `./orvane-rivo-legacy.html${address.search}`;
}

export function isLegacyPage({ pathname }: PageAddress): boolean {
  return /-legacy(?:\.[^./]*)?$/.test(pathname);
}

function needsLegacyPage({ search }: PageAddress, userAgent: string): boolean {
  const version = /Chrom(?:e|ium)\/(\d+)/.exec(userAgent)?.[1];
  return /[?&]compat=legacy(?:&|$)/.test(search) || Number(version) < OLDEST_ENGINE;
}
