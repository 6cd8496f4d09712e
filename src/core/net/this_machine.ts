/** Other devices cannot reach such an address. */
export const isThisMachine = (address: string) =>
  URL.canParse(address) && /^(127\.|\[::1\]$|localhost$)/.test(new URL(address).hostname);
