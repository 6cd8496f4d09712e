import { Hono } from 'hono';
import type { Accounts } from './accounts/accounts.ts';
import type { Provider } from './provider/index.ts';
import { listOf, recordOf, textOf } from './unknown.ts';
import type { Weather } from './weather.ts';

interface Controlled {
  weather: Weather;
  accounts: Accounts;
  provider: Provider;
}

/**
 * What a test in this process does with `services`, for browser tests below "/weather".
 * Never open in a normal start.
 *
 *     POST   /weather                {place, …storm}
 *     GET    /weather/provider       its address
 *     DELETE /weather?place=…        without a place all of it
 *     PATCH  /weather/accounts       {confirmsAddresses, tokenSeconds}
 *     POST   /weather/accounts       {email, password}
 *     PATCH  /weather/troubles       members of `Troubles`, such as {isFrozen}
 *     PATCH  /weather/viewers/NAME   {status, connections, password}
 *     POST   /weather/now            ["stopStreams", "renumber", "exchangeNumbers", "endPortalTokens"]
 */
export function testControls({ weather, accounts, provider }: Controlled) {
  const actions: Record<string, () => void> = {
    stopStreams: () => provider.viewers.stopStreams(),
    renumber: () => provider.catalogue.renumber(),
    exchangeNumbers: () => provider.catalogue.renumber('exchange'),
    endPortalTokens: () => provider.portal.endTokens(),
  };
  return new Hono()
    .post('/', async (context) => {
      const { place, ...storm } = recordOf(await context.req.json());
      weather.on(textOf(place) ?? '', storm);
      return context.body(null, 204);
    })
    .delete('/', (context) => {
      weather.clear(context.req.query('place'));
      return context.body(null, 204);
    })
    .get('/provider', (context) => context.text(provider.settings.KORVELLO_DEMO_ADDRESS))
    .patch('/accounts', async (context) => {
      Object.assign(accounts.options, await context.req.json());
      return context.body(null, 204);
    })
    .post('/accounts', async (context) => {
      const { email, password } = recordOf(await context.req.json());
      await accounts.signUp(String(email), String(password), {}, null);
      return context.body(null, 204);
    })
    .patch('/troubles', async (context) => {
      Object.assign(provider.troubles, await context.req.json());
      return context.body(null, 204);
    })
    .patch('/viewers/:name', async (context) => {
      provider.viewers.change(context.req.param('name'), await context.req.json());
      return context.body(null, 204);
    })
    .post('/now', async (context) => {
      for (const name of listOf(await context.req.json())) actions[String(name)]?.();
      return context.body(null, 204);
    });
}
