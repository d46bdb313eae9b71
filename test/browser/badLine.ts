import { once } from 'node:events';
import { type AddressInfo, connect, createServer, type Socket } from 'node:net';

/** A line to a local server that can be slow, and can be cut. */
export interface BadLine {
  port: number;
  /** ms that everything takes, and that one piece in fifty comes late. */
  delay: number;
  late: number;
  cut(): void;
  mend(): void;
  close(): void;
}

export async function openBadLine(serverPort: number): Promise<BadLine> {
  const open = new Set<Socket>();
  let isCut = false;
  const server = createServer((page) => {
    if (isCut) {
      page.destroy();
      return;
    }
    const far = connect(serverPort, '127.0.0.1');
    carry(page, far, line);
    carry(far, page, line);
    for (const socket of [page, far]) {
      open.add(socket);
      socket.on('error', () => socket.destroy());
      socket.on('close', () => {
        open.delete(socket);
        page.destroy();
        far.destroy();
      });
    }
  });
  server.listen(0, '127.0.0.1');
  await once(server, 'listening');
  const line: BadLine = {
    port: (server.address() as AddressInfo).port,
    delay: 0,
    late: 0,
    cut() {
      isCut = true;
      for (const socket of open) socket.destroy();
    },
    mend() {
      isCut = false;
    },
    close() {
      line.cut();
      server.close();
    },
  };
  return line;
}

/** What comes late holds up everything behind it. */
function carry(from: Socket, to: Socket, line: BadLine): void {
  let arrived = Promise.resolve();
  from.on('data', (bytes) => {
    const late = Math.random() < 0.02 ? line.late : 0;
    const onItsWay = new Promise((resolve) => setTimeout(resolve, line.delay + late));
    arrived = arrived.then(async () => {
      await onItsWay;
      if (to.writable) to.write(bytes);
    });
  });
}
