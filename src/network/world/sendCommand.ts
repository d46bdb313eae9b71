import type { Packet } from '../../records/orderPackets';
import { CROWDED } from './commandQueue';
import { withLoadout } from './loadoutPackets';
import { report, type WorldSession } from './worldSession';

/** Whether the command is on its way to the battle. If not, the player has been told why. */
export function sendCommand(session: WorldSession, packet: Packet): boolean {
  const { access, bridge, commands } = session;
  const command = withLoadout(packet, () => bridge.getPreferences().personal);
  if (access?.local) return bridge.sendLocal(command) === true;
  const refusal = refusalOf(session, command);
  if (refusal) {
    report(session, refusal);
    return false;
  }
  // What was foreseen may no longer come.
  bridge.invalidateForecast();
  commands.send(command);
  return true;
}

function refusalOf(session: WorldSession, { type }: Packet): string | null {
  const { access, choosing, ready, socket, commands } = session;
  if (access?.spectator) return '观战中，不能下达作战指令';
  if (choosing && type !== 'battle.deploy') return '请先点击地图布置首次出兵目的地';
  const isOpen = access && ready && socket?.isOpen() && socket.buffered() <= CROWDED;
  return isOpen && !commands.isFull() ? null : '等待服务器连接或上一条指令确认';
}
