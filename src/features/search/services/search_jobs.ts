import { foldSearchText } from './search_text.ts';

export const foldLabels = async ({ labels }: { labels: readonly string[] }) => labels.map(foldSearchText);
