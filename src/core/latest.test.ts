import { expect, it } from 'vitest';
import { Latest } from './latest.ts';

it('keeps the answer to the newest question when answers overtake each other', async () => {
  const latest = new Latest();
  let shown = '';
  async function show(playlist: string, answer: Promise<string>) {
    const asked = latest.next();
    const films = await answer;
    if (asked.isCurrent) shown = `${playlist}: ${films}`;
  }
  let answer = (_films: string) => {};
  const slow = new Promise<string>((resolve) => {
    answer = resolve;
  });
  const first = show('old', slow);
  await show('new', Promise.resolve('films'));
  answer('late films');
  await first;
  expect(shown).toBe('new: films');
});

it('calls off what still runs when nothing is wanted any more', () => {
  const latest = new Latest();
  const asked = latest.next();
  expect(asked.signal.aborted).toBe(false);
  latest.cancel();
  expect(asked).toMatchObject({ isCurrent: false, signal: { aborted: true } });
  expect(latest.next().isCurrent).toBe(true);
});
