/** Provider addresses carry passwords, so no address is logged beyond its server. */
export function reportBug(error: unknown) {
  const text = error instanceof Error ? (error.stack ?? error.message) : String(error);
  console.error(
    text.replace(/(\b(?!file:)[a-z][\w+.-]*:\/\/)(?:[^\s/?#'"]*@)?([^\s/?#'"]*)[^\s'")]*/gi, '$1$2/…'),
  );
}
