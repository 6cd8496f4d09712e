import { expect, it } from 'vitest';
import { HiddenIds } from './hidden_ids.ts';

it('hides with a category those of its name that the provider has added since', () => {
  const hidden = HiddenIds.inList(new Set(['hd']), [
    { id: 'hd', name: 'FR ACTION HD' },
    { id: '4k', name: 'FR ACTION 4K' },
    { id: 'kids', name: 'FR KIDS' },
    { id: 'a', name: '' },
    { id: 'b', name: ' ' },
  ]);
  expect(['hd', '4k', 'kids', 'a'].filter((id) => hidden.hides([id]))).toEqual(['hd', '4k']);
  expect(HiddenIds.inList(new Set(['a']), [{ id: 'b', name: '' }]).hides(['b'])).toBe(false);
});
