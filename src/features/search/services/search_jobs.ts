import { searchLabel } from './search_text.ts';

/** What a worker needs of an item: its name, the name that the viewer gave it, and those of the provider. */
export type NamesToFold = readonly [name: string, displayName: string, providerNames: string];

export const foldLabels = async ({ names }: { names: readonly NamesToFold[] }) =>
  names.flatMap(([name, displayName, providerNames]) => [
    searchLabel(name, providerNames),
    displayName && searchLabel(displayName),
  ]);
