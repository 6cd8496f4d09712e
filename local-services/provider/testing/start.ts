// Starts a provider with real names by itself: npm run provider -- [PORT] [HABIT…]
// The habits are listed in README.md: "lacksApi", "packsList" …
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { listen } from '../../listen.ts';
import { pictureRoutes } from '../../titles/pictures.ts';
import { startProvider } from '../index.ts';
import { NO_TROUBLES } from '../provider_parts.ts';
import { VIEWERS } from '../viewers.ts';
import { REAL_NAMES } from './real_names.ts';

const pictures = await listen(pictureRoutes(join(tmpdir(), 'korvello-provider-pictures')));
/**
 * The first argument is taken as the port and the rest as habits, so naming a habit means giving a
 * port before it.
 */
const [port, ...habits] = process.argv.slice(2);
/**
 * Only habits that are off by default as plain false can be named here. "packsList" passes, while
 * "listDelayMs" (a number) and "refusedAgents" (a list) end in the error below.
 */
const known = Object.entries(NO_TROUBLES).flatMap(([habit, value]) => (value === false ? habit : []));
const unknown = habits.filter((habit) => !known.includes(habit));
if (unknown.length > 0) throw new Error(`No such habit: ${unknown}`);
const { address } = await startProvider({
  port: Number(port) || undefined,
  troubles: Object.fromEntries(habits.map((habit) => [habit, true])),
  entries: 600,
  names: REAL_NAMES,
  // A function, as `ProviderParts` wants it: the address is read each time a picture's link is
  // made.
  pictures: () => pictures.address,
});
const { username, password, mac } = VIEWERS[0]!;
console.log(`M3U: ${address}/get.php?username=${username}&password=${password}
Xtream: ${address}, user ${username}, password ${password}
Portal: ${address}/c/, MAC ${mac}`);
