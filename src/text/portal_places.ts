const PLACES = ['/portal.php', '/server/load.php', '/stalker_portal/server/load.php', '/c/portal.php'];

/**
 * Lists where a portal may answer. Viewers enter the address of its web page, and the API is somewhere below.
 */
export function portalPlaces(portalUrl: string): string[] {
  const typed = portalUrl.replace(/[?#].*$/, '').replace(/\/+$/, '');
  const root = typed.replace(/\/(?:c|c\/index\.html|(?:c\/)?portal\.php|server\/load\.php)$/i, '');
  const places = PLACES.map((place) => root + place);
  return [...new Set(/\.php$/i.test(typed) ? [typed, ...places] : places)];
}

/**
 * Where a portal may answer that has moved, judging by the redirect of a request. None when it has not.
 * A redirect to another host leaves out the cookie that names the box, so whatever the portal says
 * there has to be asked again.
 */
export function placesAfterMove(asked: string, answered: string): { places: string[]; isOtherHost: boolean } {
  const [from, to] = [new URL(asked), new URL(answered)];
  const isSame = from.origin === to.origin && from.pathname === to.pathname;
  return { places: isSame ? [] : portalPlaces(answered), isOtherHost: from.hostname !== to.hostname };
}
