/**
 * What surrounds a page: the app that shows it, a shell that embeds it, or nothing. None of these objects has to be
 * there, nor any member of one; whoever calls has another way.
 */

/** The app's bridge. Its calls answer at once; what is more than a word comes as JSON text. */
export interface AndroidHost {
  /** The launcher: starts the game, also with an account, which it hands out to the battle page once. */
  startGame?(): void;
  startWithAccount?(intent: string): void;
  updatePlatform?(): void;
  /** Names that have logged in on this device, the latest first. */
  accountNames?(): string;

  networkCheck?(): string;
  /** Answers with the event "orv-network-check-result" that carries the id. */
  networkCheckAsync?(id: string, mode: ProbeMode): void;
  /** Keeps texts by key. Takes "" or a change, and answers all that is stored then. */
  preferences?(change: string): string;
  /** Keeps the player's wish for battles with others. Takes "" or a change, and answers the record. */
  interest?(change: string): string;
  /** Shows the build that the world service speaks with; `world` also opens its lobby. */
  goOnline?(world: boolean): void;
  returnPlatform?(): void;
  exitPlatform?(): void;

  deviceLabel?(): string;
  updateGame?(): void;
  /** The pixels that the app's bars leave free. */
  viewport?(): string;
  setGameOrientation?(orientation: 'landscape' | 'portrait'): void;
  longPressFeedback?(): void;
  replayRequest?(ticket: string, request: string): boolean;

  /** Texts of the platform accounts: answers what is stored, or stores a text and answers nothing if it can't. */
  accountRecord?(key: string, text: string | null): unknown;
  /** The login that the player chose in the launcher. Each is handed out once. */
  consumeAccount?(): string | null;
  /** Puts a name into the launcher's list of accounts, in the place of a former one. */
  replaceName?(name: string, previous: string): void;
  rememberName?(name: string): void;

  /** Direct play is possible where this is. */
  directInfo?(): string;
  directPreference?(chosen: string): void;
  /** HMAC-SHA-256 in hexadecimal digits, as is the secret. */
  directHmac?(secret: string, message: string): string;
  directPolicy?(signed: string): void;
  /** Answers with events "orv-direct-native". False: refused. */
  directNearby?(request: string): boolean;
}

/** An embedding shell that turns and fills its screen by itself. */
export interface ScreenHost {
  toggleFullscreen?(): void | Promise<void>;
  setOrientation?(orientation: 'landscape' | 'portrait'): void;
  returnPlatform?(): void;
}

/** Where to look for the world service: in the list of its addresses, or at the last one that answered. */
export type ProbeMode = 'directory' | 'saved';

export interface NetworkCheck {
  /** Only "online" counts as reachable. */
  state?: unknown;
  /** No use to ask again. */
  stopped?: unknown;
}

/** Looks for the world service in the place of the page. */
export interface NetworkHost {
  /** The page to tell, when it is another one. */
  game?(): Window & typeof globalThis;
  check?(mode: ProbeMode): NetworkCheck | Promise<NetworkCheck>;
}

/** What a host loads into the battle page to keep an eye on the network. */
export interface LaunchNetwork {
  check(): Promise<NetworkCheck>;
  available(): boolean;
}

declare global {
  var OrvaneAndroid: AndroidHost | undefined;
  var OrvScreenHost: ScreenHost | undefined;
  var OrvNetworkHost: NetworkHost | undefined;
  var OrvLaunchNetwork: LaunchNetwork | undefined;
  /** Plays an advert to its end; the account service pays for it. */
  var OrvRewardedAds: { show(unit: unknown, claim: unknown): Promise<unknown> } | undefined;
  /** Recordings go to the program that serves the page. */
  var OrvTerminalReplay: boolean | undefined;
  /** Gives the host the account as it stands. Throws when it is asked to wait and the host hasn't stored it. */
  var OrvSaveTerminalPreferences: ((synchronous?: boolean) => void) | undefined;
}
