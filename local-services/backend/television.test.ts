import { Hono } from 'hono';
import { expect, it, vi } from 'vitest';
import { refuse, type SignedIn } from './calls.ts';
import { together } from './routes.ts';
import { TelevisionCodes } from './television.ts';

function open() {
  const session = { access_token: 'a', refresh_token: 'r', user: { email: '' } };
  const codes = new TelevisionCodes({ accounts: { startSession: async () => session } as never });
  const app = new Hono<SignedIn>()
    .onError(refuse)
    .use(async (context, next) => {
      context.set('household', { accountId: 'ada' } as never);
      await next();
    })
    .route('/', together(codes.publicRoutes(), codes.routes()))
    .route('/type', codes.pages());
  /** Calls from a network address. */
  const callFrom = (remoteAddress: string) => async (order: string, body?: string) => {
    const [method, path] = order.split(' ');
    const headers = body === undefined ? {} : { 'Content-Type': 'application/x-www-form-urlencoded' };
    const connection = { incoming: { socket: { remoteAddress } } };
    const response = await app.request(path!, { method: method!, headers, body: body ?? null }, connection);
    const isJson = response.headers.get('Content-Type')?.includes('json');
    const { data } = isJson ? ((await response.json()) as { data: Record<string, string> }) : { data: {} };
    return { status: response.status, data };
  };
  return { app, callFrom, television: callFrom('10.0.0.2'), other: callFrom('10.0.0.3') };
}

it('drops the oldest unused codes of a caller, and nobody else', async () => {
  const { television, other } = open();
  const { code } = (await television('POST /tv/pair')).data;
  const [first] = await Promise.all(Array.from({ length: 200 }, () => other('POST /tv/pair')));
  expect((await television(`GET /tv/pair/${code}/status`)).data.status).toBe('waiting');
  expect((await other(`GET /tv/pair/${first!.data.code}/status`)).status).toBe(404);
  expect((await other('POST /tv/pair')).status).toBe(200);
});

it('gives a television its tokens again when the answer was lost, but only at once and to nobody else', async () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  const { television, other } = open();
  const { code } = (await television('POST /tv/pair')).data;
  await television(`POST /tv/pair/${code}/validate`);
  const ask = async (from: typeof television) =>
    (await from(`GET /tv/pair/${code}/status`)).data.refreshToken;
  expect([await ask(television), await ask(other), await ask(television)]).toEqual(['r', undefined, 'r']);
  vi.setSystemTime(Date.now() + 16_000);
  expect(await ask(television)).toBeUndefined();
});

it('lets the phone send a form again that it has sent empty', async () => {
  const { television, other } = open();
  const { code } = (await television('POST /tv/input', '')).data;
  const read = async () => (await television(`GET /tv/input/${code}`)).data;
  expect((await other(`POST /type/${code}`, 'text=+&host=')).status).toBe(303);
  expect(await read()).toEqual({ status: 'waiting' });
  // The lines of a message say what belongs together.
  expect((await other(`POST /type/${code}`, 'text=http%3A%2F%2Ftv.example%0D%0Auser+ann')).status).toBe(200);
  expect(await read()).toEqual({ status: 'ready', input: { text: 'http://tv.example\r\nuser ann' } });
});

it.each([
  ['pt-BR,pt;q=0.9', 'Usuário'],
  ['pt-PT', 'Utilizador'],
])('asks a phone with the language "%s" for its "%s"', async (language, label) => {
  const { app, television } = open();
  const { code } = (await television('POST /tv/input', '')).data;
  const page = await app.request(`/type/${code}`, { headers: { 'Accept-Language': language } });
  expect(await page.text()).toContain(label);
});
