import { randomBytes } from 'node:crypto';
import { fileURLToPath } from 'node:url';
import { parseArgs } from 'node:util';
import { startServices } from '../local-services/index.ts';
import { createAbilities } from './abilities.ts';
import { openDoor } from './door/door_server.ts';
import type { DoorKey } from './door/guard.ts';
import { openFolders } from './folders.ts';
import { openServicesStore } from './services_store.ts';

const { values: given } = parseArgs({
  options: {
    data: { type: 'string' },
    port: { type: 'string', default: '4870' },
    tv: { type: 'boolean', default: false },
    environment: { type: 'string', default: 'production' },
    'no-open': { type: 'boolean', default: false },
  },
});

const folders = openFolders(given.data);
const store = await openServicesStore(folders);
const services = await startServices({ store });

let tellKey: (key: DoorKey) => void;
const abilities = await createAbilities({
  folders,
  launch: { isTelevision: given.tv, environment: given.environment, settings: services.settings },
  quit: () => void end(),
  doorKey: new Promise((resolve) => {
    tellKey = resolve;
  }),
});
const door = await openDoor({
  pageFolder: fileURLToPath(new URL('../page', import.meta.url)),
  wantedPort: Number(given.port),
  secret: randomBytes(32).toString('base64url'),
  connect: abilities.connect,
  reportBug: (error) => console.error(error),
});
tellKey!(door.key);
console.log(door.address);

async function end() {
  await door.close();
  await abilities.close();
  await services.close();
  await store.close();
  process.exit();
}
process.once('SIGTERM', () => void end());
process.once('SIGINT', () => void end());
