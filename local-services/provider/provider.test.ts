import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Provider, startProvider } from './index.ts';

let provider: Provider;
beforeAll(async () => {
  provider = await startProvider();
});
afterAll(() => provider.close());

async function ask(action: string, account = 'demo') {
  const query = new URLSearchParams({ username: account, password: account, action });
  // biome-ignore lint/suspicious/noExplicitAny: the lists have all kinds of wrong types
  const answer: any = await (await fetch(`${provider.address}/player_api.php?${query}`)).json();
  return answer;
}

it.each([
  ['demo', 1, 'Active'],
  ['expired', 0, 'Expired'],
  ['banned', 0, 'Banned'],
  ['stranger', 0, undefined],
])('tells the account "%s" how it stands', async (account, auth, status) => {
  expect((await ask('', account)).user_info).toMatchObject({ auth, ...(status && { status }) });
});

it('lists channels that run', async () => {
  const [, first] = await ask('get_live_streams');
  const response = await fetch(`${provider.address}/live/demo/demo/${first.stream_id}.ts`);
  const reader = response.body!.getReader();
  const { value } = await reader.read();
  expect(value![0]).toBe(0x47);
  await reader.cancel();
});
