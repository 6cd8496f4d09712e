import { expect, it } from 'vitest';
import { LastCatalogueRefresh } from './last_catalogue_refresh.ts';

it('keeps what the newest refresh has found when an older one ends late', async () => {
  const answers: ((time: Date | null) => void)[] = [];
  const refresh = new LastCatalogueRefresh(() => new Promise((resolve) => answers.push(resolve)));
  const refreshes = [refresh.refresh(), refresh.refresh()];
  expect(refresh.time).toBeUndefined();
  // The playlist changed in between, and the new one has no stored lists.
  answers[1]?.(null);
  answers[0]?.(new Date());
  await Promise.all(refreshes);
  expect(refresh.time).toBeNull();
});
