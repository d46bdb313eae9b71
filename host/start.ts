// `npm start`: serves the built package and prints the address of its launcher.
import { spawn } from 'node:child_process';
import { parseArgs } from 'node:util';
import { isWhole } from '../src/rules/outsideRecord';
import { takeDesignerValues } from './designerValues';
import { listenLocally } from './listenLocally';

// Battles and the account are stored by address, so the game keeps to one port while it is free.
const USUAL_PORT = 4170;
const PACKAGE = 'dist';

const { values } = parseArgs({ options: { port: { type: 'string' }, open: { type: 'boolean' } } });
try {
  const wanted = values.port === undefined ? USUAL_PORT : readPort(values.port);
  takeDesignerValues(PACKAGE);
  const { createPackageServer } = await import('./packageServer');
  // 0 is another port each time, where nobody would find again what is kept.
  const server = createPackageServer(PACKAGE, wanted === 0 ? undefined : 'saves');
  const port = await listenLocally(server, wanted, values.port === undefined ? 100 : 1);
  const address = `http://127.0.0.1:${port}/`;
  // Browsers lead every name under `localhost` to this machine, and keep what belongs to each apart.
  const second = `http://second.localhost:${port}/`;
  console.log(
    `\nPlay at ${address}\nA second player on this machine: ${second}\nCtrl+C ends the game's server.`,
  );
  if (values.open) openBrowser(address);
} catch (error) {
  console.error(`The game can't be served: ${(error as Error).message}`);
  process.exitCode = 1;
}

function readPort(text: string): number {
  const port = Number(text);
  if (!isWhole(port, 0, 65535)) throw new Error(`${text} is not a port`);
  return port;
}

function openBrowser(address: string): void {
  const [command, ...args] = {
    darwin: ['open', address],
    win32: ['cmd', '/c', 'start', '', address],
  }[process.platform as string] ?? ['xdg-open', address];
  spawn(command, args, { stdio: 'ignore', detached: true })
    .on('error', () => console.log('No browser could be opened: open the address yourself.'))
    .unref();
}
