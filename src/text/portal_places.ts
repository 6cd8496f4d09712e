const PLACES = ['/portal.php', '/server/load.php', '/stalker_portal/server/load.php', '/c/portal.php'];

/** Lists where a portal may answer. Viewers enter the address of its web page, and the API is somewhere below. */
export function portalPlaces(portalUrl: string): string[] {
  const typed = portalUrl.replace(/[?#].*$/, '').replace(/\/+$/, '');
  const root = typed.replace(/\/(?:c|c\/index\.html|(?:c\/)?portal\.php|server\/load\.php)$/i, '');
  const places = PLACES.map((place) => root + place);
  return [...new Set(/\.php$/i.test(typed) ? [typed, ...places] : places)];
}
