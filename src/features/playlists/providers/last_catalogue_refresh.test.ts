import { expect, it } from 'vitest';
import { LastCatalogueRefresh } from './last_catalogue_refresh.ts';

it('keeps what the newest look has found when an older one ends late', async () => {
  const answers: ((time: Date | null) => void)[] = [];
  const refresh = new LastCatalogueRefresh(() => new Promise((resolve) => answers.push(resolve)));
  const looks = [refresh.look(), refresh.look()];
  expect(refresh.time).toBeUndefined();
  // The playlist was changed in between, and nothing is there of the new one.
  answers[1]?.(null);
  answers[0]?.(new Date());
  await Promise.all(looks);
  expect(refresh.time).toBeNull();
});
