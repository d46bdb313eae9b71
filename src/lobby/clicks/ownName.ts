import { NAME_LENGTH } from '../../battle/match/matchResult';
import { reasonOf } from '../../rules/reasonOf';
import type { Lobby } from '../lobby';
import { show } from '../notice';
import { request } from '../service/lobbyRequest';
import { refreshRooms } from '../service/refreshRooms';
import { inTurn } from './deploymentPush';

const FIELD = 'data-own-player-name';
const KEY = 'orvane-player-name-v1';

/** The player's name can be changed on the card of his room. */
export function wireOwnName(lobby: Lobby, root: HTMLElement): void {
  // What is still being composed is longer than what comes of it, and cutting would break it off.
  root.addEventListener('input', (event) => {
    if (!(event instanceof InputEvent && event.isComposing)) spreadName(lobby, event);
  });
  root.addEventListener('compositionend', (event) => spreadName(lobby, event));
  root.addEventListener('change', (event) => {
    const field = fieldOf(event);
    const name = field?.value.trim();
    if (!name || !lobby.options.online) return;
    void pushName(lobby, name);
    field?.blur();
  });
}

/** Every field that shows the name gets it, first of all the one of the choices before a battle, which keeps it. */
function spreadName({ surroundings }: Lobby, event: Event): void {
  const field = fieldOf(event);
  if (!field) return;
  const name = [...field.value].slice(0, NAME_LENGTH).join('');
  if (field.value !== name) field.value = name;
  const chosen = document.getElementById('playerName');
  if (chosen instanceof HTMLInputElement) {
    chosen.value = name;
    chosen.dispatchEvent(new Event('input', { bubbles: true }));
  } else {
    try {
      surroundings.storage.setItem(KEY, name);
    } catch {
      // The service still gets it.
    }
  }
  for (const other of document.querySelectorAll<HTMLInputElement>(`input[${FIELD}]`)) {
    if (other !== field) other.value = name;
  }
}

/** Not as an action of its own: it is sent by the very press on "开战", which would be dropped for it. */
async function pushName(lobby: Lobby, name: string): Promise<void> {
  try {
    await inTurn(lobby, async () => {
      const data = { name, faction: lobby.state?.profile.faction };
      await request(lobby, '/profile', 'PUT', data);
      await refreshRooms(lobby);
    });
  } catch (failure) {
    show(lobby, reasonOf(failure));
  }
}

function fieldOf({ target }: Event): HTMLInputElement | null {
  return target instanceof HTMLInputElement && target.hasAttribute(FIELD) ? target : null;
}
