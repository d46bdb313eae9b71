// The battle page of the local server carries this. It brings battles between devices, as the app does with its own
// page. With them the lobby shows no rooms of the server, so that they have a page of their own: with `direct=1`.
// "附近对战" leads there, and "世界之战" back.

const asked = new URLSearchParams(location.search);

if (globalThis.OrvDirectGame?.api) void begin();
else addEventListener('orv-network-mounted', () => void begin(), { once: true });

async function begin() {
  const { api, bridge } = globalThis.OrvDirectGame;
  // Only once: a reload shall not lead to the rooms again.
  history.replaceState(history.state, '', addressWithout('rooms', 'world'));
  if (asked.get('direct') !== '1') {
    leadToDirect(api);
    return;
  }
  const open = await bringDirect(api);
  if (asked.get('rooms') !== '1') return;
  // Others see his name there.
  await bridge.whenLoggedIn();
  void open('direct');
}

/** The page with the rooms of the server. */
function leadToDirect(api) {
  const { open } = api;
  for (const id of ['launchNearby', 'nearbyBattleButton']) document.getElementById(id).hidden = false;
  // Whatever leads a player back to "the rooms" means those.
  globalThis.orvRoomMode = 'world';
  api.open = async (source, checked) => {
    if (source !== 'direct') return open(source, checked);
    let isHost;
    try {
      const { ownRoom, homeRoom } = await ask('/api/lobby/rooms');
      isHost = ownRoom.id === homeRoom.id;
      if (ownRoom.state !== 'playing') {
        // Nobody waits for a guest who plays elsewhere.
        await ask('/api/lobby/home', {});
        return turnTo('direct', 'rooms');
      }
    } catch {
      return open('world', 'offline');
    }
    await open('world', checked);
    // A host can't leave his own room.
    api.report(isHost ? '请先返回战局，打完或投降' : '请先离开当前世界房间');
  };
}

/** The page with the rooms of devices. Answers what leads to them. */
async function bringDirect(api) {
  const { rules } = await ask('/direct/build.json');
  const { install } = await import('/direct/client.js');
  // Here the player sits in no room of the server. Whoever comes into his own one there doesn't end what he does here.
  api.getState = () => ({ status: 'disconnected' });
  const info = { available: true, permitted: true, rules, iceServers: [], allowRelay: false };
  const owner = { info: () => info, nearby: createNearby() };
  const { provider, open } = install({ base: '/direct/', owner });
  const goToWorld = async () => {
    if (provider.hasCompany()) {
      await open('direct');
      api.report('请先离开当前房间再切换');
      return;
    }
    try {
      // A page that isn't there would take this one away, too.
      await ask('/api/platform/status');
      turnTo('world');
    } catch {
      api.report('世界服务暂未连接，直连仍可使用');
    }
  };
  // Only buttons have looked for the way. Whatever else leads to the world means the devices all over it.
  api.open = (source, checked) =>
    source === 'world' && checked === 'online' ? goToWorld() : open(source, checked);
  document.getElementById('networkEntry').onclick = () => void goToWorld();
  document.getElementById('returnLobby').onclick = () => void open(globalThis.orvRoomMode);
  // Friends look for each other in one place, whichever button each of them has pressed.
  const pressTab = (event) => {
    if (!event.target.closest?.('[data-source-filter="world"]')) return;
    event.stopPropagation();
    void goToWorld();
  };
  document.addEventListener('click', pressTab, true);
  return open;
}

/** To the other page, and there to its rooms. */
function turnTo(...wishes) {
  const address = addressWithout('direct', 'room', 'spectate');
  for (const wish of wishes) address.searchParams.set(wish, '1');
  location.assign(address);
}

function addressWithout(...names) {
  const address = new URL(location.href);
  for (const name of names) address.searchParams.delete(name);
  return address;
}

async function ask(address, data) {
  const headers = { 'Content-Type': 'application/json' };
  const request = data && { method: 'POST', headers, body: JSON.stringify(data) };
  // A browser says in English that nobody answers.
  const answer = await fetch(address, request).catch(() => null);
  const value = await answer?.json();
  if (!answer?.ok) throw new Error(value?.error || '附近发现不可用');
  return value;
}

/** All pages of this machine are near each other. They ask once a second: an open line for each would use up those that a browser has. */
function createNearby() {
  const page = crypto.randomUUID();
  const hearers = new Set();
  let isOpen = false;

  // Also while the player looks for nobody: his friends among the rooms of the server see by it that he isn't there.
  const look = async () => {
    if (document.hidden) return;
    try {
      const { rooms, answers } = await ask('/api/nearby', { op: 'look', page });
      if (!isOpen) return;
      tell({ type: 'rooms', rooms });
      for (const answer of answers) tell({ type: 'answer', answer });
    } catch {
      // The server may be back a second later.
    }
  };
  const tell = (event) => {
    for (const hear of [...hearers]) hear(event);
  };
  const timer = setInterval(look, 1000);
  return {
    available: true,
    codeOnly: true,
    async request(op, payload) {
      if (op === 'scan' || op === 'qr') throw new Error('电脑上不能扫码，请从附近房间或用房间码加入');
      if (op === 'start' || op === 'stop') isOpen = op === 'start';
      return ask('/api/nearby', { ...payload, op, page });
    },
    subscribe(hear) {
      hearers.add(hear);
      return () => hearers.delete(hear);
    },
    dispose() {
      clearInterval(timer);
      hearers.clear();
    },
  };
}
