import type { DeploymentPreferences } from '../page/handles/deploymentTypes';
import type { DrillName } from '../page/handles/lobbyHandles';
import type { AccessTicket } from '../page/handles/sessionHandles';
import type { NoticeCategory } from '../page/notices';
import type { FactionId, PersonalProfile, Point } from '../records/battleTypes';
import type { Packet } from '../records/orderPackets';
import type { MarkerKind } from '../rules/markers/mapMarkers';
import type {
  BattleFrame,
  BattleOpening,
  BattlePresence,
  BattleSnapshot,
  MarkerAlert,
  MarkerRemoval,
} from './wire/battlePackets';

/**
 * How the connections to other players drive the battle on display. A battle that is computed elsewhere is only shown
 * here: snapshots replace it, frames change it. What can't be applied throws; then the battle has to be fetched anew.
 */
export interface GameBridge {
  readonly factions: readonly { id: FactionId; label: string }[];

  snapshot(state: BattleSnapshot['state']): void;
  /** `keys`: fields of an actor by the columns of the frame's rows. */
  frame(frame: BattleFrame, keys: readonly string[]): void;
  /** False: it belongs to another battle than the one on display. */
  openingSnapshot(opening: BattleOpening): boolean;
  forecast(packet: Packet): void;
  /** Without a packet: the player has sent a command. */
  invalidateForecast(packet?: Packet): void;
  presence(packet: Pick<BattlePresence, 'player' | 'joined'>): void;
  alert(marker: MarkerAlert | MarkerRemoval): void;
  /** The link is lost. Whoever waits long enough alone wins, unless he has `left` by himself. */
  disconnected(left?: boolean): void;
  /** Somebody left the battle for good: the player himself, or for him the others. */
  departure(won: boolean): void;

  /** With `background` the battle comes back by itself when the page does. */
  suspendBattle(background?: boolean): void;
  resumeNetwork(): void;
  /** Draws the battle once, before time begins to count. */
  prepareNetwork(): Promise<void>;
  returnDeployment(): void;
  returnHome(): void;

  /** A drill for an access of the right side, else a battle of the player's own. */
  startLocal(access?: AccessTicket): void | Promise<void>;
  /** Whether the drill on display has carried the command out. */
  sendLocal(command: Packet): boolean;
  returnLocalLobby(): void;
  /** The drill is no longer that of the player's room. Only the one on display is closed. */
  closeLocal(drill?: DrillName): void;
  /** The player has ended it. */
  endLocal(drill: DrillName): void;

  /** The player's name and account may change until then, and with them the whole page. */
  whenLoggedIn(): Promise<void>;
  getPreferences(): PlayerPreferences;
  openHistory(): void;
  openHosted(): void;
  /** Whether a battle goes on or waits that the player can return to. */
  hasHosted(): boolean;
  status(tag: string, text: string): void;
  notice(text: string, category?: NoticeCategory): void;
  setSignal(kind: MarkerKind): void;
  previewRocket(id: string, point: Point): void;
}

/** What the player would go into a battle with. */
export interface PlayerPreferences extends Partial<Omit<DeploymentPreferences, 'faction'>> {
  faction?: FactionId | 'random';
  count: number;
  name: string;
  personal: PersonalProfile;
}
