import { expect, it, onTestFinished } from 'vitest';
import { startServices } from '../index.ts';
import { MemoryStore } from '../store.ts';
import { openTestAccount } from '../testing.ts';

it('stores feedback with its pictures and its hand-off, and limits how much it takes', async () => {
  const store = new MemoryStore();
  const services = await startServices({ store, accounts: { confirmsAddresses: false } });
  onTestFinished(() => services.close());
  const { call, token, userId } = await openTestAccount(services, 'ada@example.org');
  const send = async (pictures: string[], more = {}) => {
    const body = new FormData();
    body.set('payload', JSON.stringify({ source: 'settings', kind: 'bug', ...more }));
    for (const picture of pictures) body.append('attachments', new Blob([picture]), 'capture.png');
    const headers = { Authorization: `Bearer ${token}` };
    return (
      await fetch(`${services.settings.KORVELLO_API_URL}/api/feedback`, { method: 'POST', headers, body })
    ).status;
  };
  const pictures = () => [...store.keys()].filter((key) => key.includes('feedback-attachment'));

  const { code } = (await call('POST /feedback/handoff', { source: 'tv_settings', context: { tv: true } }))
    .data;
  const large = 'x'.repeat(5_000_000);
  expect(await send([large], { handoffCode: code })).toBe(201);
  expect(store.get(`user/${userId}/feedback`)).toMatchObject([{ handoff: { code, context: { tv: true } } }]);
  expect(store.get(pictures()[0]!) === btoa(large)).toBe(true);

  expect(await send(['a', 'b', 'c', 'd'])).toBe(400);
  for (let count = 1; count < 10; count++) expect(await send(['a'])).toBe(201);
  expect(pictures()).toHaveLength(5);
  expect(await send([])).toBe(429);
});
