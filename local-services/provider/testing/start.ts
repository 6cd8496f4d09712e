// Starts a provider with real names by itself: npm run provider -- [PORT]
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { listen } from '../../listen.ts';
import { pictureRoutes } from '../../titles/pictures.ts';
import { startProvider } from '../index.ts';
import { VIEWERS } from '../viewers.ts';
import { REAL_NAMES } from './real_names.ts';

const pictures = await listen(pictureRoutes(join(tmpdir(), 'korvello-provider-pictures')));
const { address } = await startProvider({
  port: Number(process.argv[2]) || undefined,
  entries: 600,
  names: REAL_NAMES,
  pictures: () => pictures.address,
});
const { username, password, mac } = VIEWERS[0]!;
console.log(`M3U: ${address}/get.php?username=${username}&password=${password}
Xtream: ${address}, user ${username}, password ${password}
Portal: ${address}/c/, MAC ${mac}`);
