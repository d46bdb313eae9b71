import { once } from 'node:events';
import type { Server } from 'node:http';
import type { AddressInfo } from 'node:net';

/** Opens the server to this machine alone and answers its port: the first free one from `port` on. */
export async function listenLocally(server: Server, port: number, tries = 1): Promise<number> {
  for (let tried = 0; ; tried++) {
    try {
      server.listen(port + tried, '127.0.0.1');
      await once(server, 'listening');
      return (server.address() as AddressInfo).port;
    } catch (error) {
      const isTaken = (error as NodeJS.ErrnoException).code === 'EADDRINUSE';
      if (!isTaken || tried + 1 >= tries) throw error;
    }
  }
}
