import { foldNames, type NamesToFold } from './search_text.ts';

export const foldLabels = async ({ names }: { names: readonly NamesToFold[] }) => foldNames(names);
