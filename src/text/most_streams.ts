interface ProviderAccount {
  type: string | null;
  url: string;
  maxConnections?: number | null | undefined;
}

/**
 * How many streams may play at once. An account that does not say has one stream, a
 * list without a login no limit.
 */
export const mostStreamsOf = ({ type, url, maxConnections }: ProviderAccount) =>
  maxConnections ??
  (type?.toUpperCase() === 'M3U' && !/[?&]username=/i.test(url) ? Number.POSITIVE_INFINITY : 1);
