/*
 * Offers name folding as an async job for the worker.
 */
import { foldNames, type NamesToFold } from '#text/search_text.ts';

export const foldLabels = async ({ names }: { names: readonly NamesToFold[] }) => foldNames(names);
