import { useState } from 'react';

/**
 * The order of a grid: the first of those that its titles offer, until the viewer chooses one. Further pages of a
 * portal may offer another one first, which does not change the order of what is on screen.
 */
export function useOrder<Order>(offered: readonly Order[]) {
  const [chosen, choose] = useState<Order>();
  const [first] = offered;
  if (chosen === undefined && first !== undefined) choose(first);
  return [chosen ?? first, choose] as const;
}
