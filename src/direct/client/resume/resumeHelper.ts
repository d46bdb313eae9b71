import { deviceStorage } from '../../../page/deviceStorage';
import type { SaveHeader } from '../../directRoom';
import type { DirectRules } from '../../directRules';
import { openResumeStore } from '../../resumeStore';
import { matchKey } from '../../roomSettings';
import { type SeatProof, signSeat } from './seatProof';

interface Battle {
  id: string;
  seed: number;
}

/** What lets the same devices, and no others, go on with a battle that was cut off. */
export interface ResumeHelper {
  /** Nothing where the browser can't sign: battles then can't go on later. */
  proof(room: string): Promise<SeatProof | null>;
  /** A guest keeps his seat in the battle that begins. `host`: the key of its host. */
  remember(room: Battle, player: string, host: string | undefined): void;
  /** Whether this device had that seat in the battle that still counts for its player. */
  previous(room: Battle, player: string, host: string | undefined): boolean;
  /** The battle that counts for the player; empty for none. */
  current(): string;
  /** The stored battle, if it is that one and of this build. */
  header(rules: Pick<DirectRules, 'digest'>): Promise<SaveHeader | null>;
  /** The same, or a failure with a text for the player. */
  load(rules: Pick<DirectRules, 'digest'>): Promise<SaveHeader>;
}

const SEAT = 'orv.direct.seat';
const DIRECT_MATCH = /^[0-9a-f]{32}:\d+$/;

export function createResume(): ResumeHelper {
  const current = () => globalThis.OrvaneRiVoPersonal?.getAccount?.().currentMatch?.key ?? '';
  const header: ResumeHelper['header'] = async ({ digest }) => {
    const stored = await openResumeStore().read('header');
    const isOurs = stored?.room.digest === digest && matchKey(stored.room) === current();
    return isOurs ? stored : null;
  };
  return {
    async proof(room) {
      const match = current();
      try {
        return await signSeat(room, DIRECT_MATCH.test(match) ? match : '');
      } catch {
        return null;
      }
    },
    remember(room, player, host) {
      try {
        deviceStorage.setItem(SEAT, JSON.stringify({ match: matchKey(room), player, host }));
      } catch {
        // Then this battle can't go on later.
      }
    },
    previous(room, player, host) {
      try {
        const seat = JSON.parse(deviceStorage.getItem(SEAT) ?? 'null');
        const match = matchKey(room);
        const isSeat = seat?.player === player && seat.match === match && seat.host === host;
        return Boolean(host) && isSeat && match === current();
      } catch {
        return false;
      }
    },
    current,
    header,
    async load(rules) {
      const found = await header(rules);
      if (!found) throw new Error('没有可恢复的同版本直连存档');
      return found;
    },
  };
}
