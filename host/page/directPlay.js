// The battle page of the local server carries this. It brings battles between devices, as the app does with its own
// page. With them the lobby shows no rooms of the server, so that they have an address of their own: with `direct=1`.

const query = new URLSearchParams(location.search);

if (globalThis.OrvDirectGame?.api) void begin();
else addEventListener('orv-network-mounted', () => void begin(), { once: true });

async function begin() {
  for (const id of ['launchNearby', 'nearbyBattleButton']) document.getElementById(id).hidden = false;
  if (query.get('direct') !== '1') {
    leadToDirect(globalThis.OrvDirectGame.api);
    return;
  }
  const answer = await fetch('/direct/build.json');
  const { rules } = await answer.json();
  const { install } = await import('/direct/client.js');
  const info = { available: true, permitted: true, rules, iceServers: [], allowRelay: false };
  const direct = install({ base: '/direct/', owner: { info: () => info, nearby: createNearby() } });
  if (query.get('rooms') !== '1') return;
  // Only once: a reload shall not lead there again.
  query.delete('rooms');
  history.replaceState(history.state, '', `?${query}`);
  void direct?.open('direct');
}

/** Whoever looks for devices nearby gets the page that finds them. */
function leadToDirect(api) {
  const { open } = api;
  api.open = (source, checked) => {
    if (source !== 'direct') return open.call(api, source, checked);
    // The computer fights on for a player who is in a room. It would stop with this page.
    if (globalThis.orvHosting) return open.call(api);
    query.set('direct', '1');
    query.set('rooms', '1');
    location.search = query;
  };
}

/** All pages of this machine are near each other. They ask once a second: an open line for each would use up those that a browser has. */
function createNearby() {
  const page = crypto.randomUUID();
  const hearers = new Set();
  let timer;

  const ask = async (op, payload = {}) => {
    const answer = await fetch('/api/nearby', {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({ ...payload, op, page }),
    });
    const value = await answer.json();
    if (!answer.ok) throw new Error(value?.error || '附近发现不可用');
    return value;
  };
  const look = async () => {
    try {
      const { rooms, answers } = await ask('look');
      if (timer === undefined) return;
      tell({ type: 'rooms', rooms });
      for (const answer of answers) tell({ type: 'answer', answer });
    } catch {
      // The server may be back a second later.
    }
  };
  const tell = (event) => {
    for (const hear of [...hearers]) hear(event);
  };
  const rest = () => {
    clearInterval(timer);
    timer = undefined;
  };
  return {
    available: true,
    codeOnly: true,
    async request(op, payload) {
      if (op === 'scan' || op === 'qr') throw new Error('电脑上不能扫码，请从附近房间或用房间码加入');
      if (op === 'stop') rest();
      else if (op === 'start') timer ??= setInterval(look, 1000);
      return ask(op, payload);
    },
    subscribe(hear) {
      hearers.add(hear);
      return () => hearers.delete(hear);
    },
    dispose() {
      rest();
      hearers.clear();
    },
  };
}
