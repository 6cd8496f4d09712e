import { normalizeUrl, parseAddress } from '#provider/normalize_url.ts';
import { withoutEntities } from '#text/entities.ts';
import { isStoreLink } from './diagnosis/precheck_link.ts';
import type { PlaylistType } from './playlist.ts';
import { linksIn, parseXtreamLink, withWholeLink, type XtreamLink } from './playlist_links.ts';

/** Providers write in any language. The name for a user needs no such list: it stands beside the password. */
const PASSWORD = [
  'password|passwort|passwd|passcode|pass|pwd|psw|pw|kennwort|mot de passe|contraseña|contrasena|contrasenya|clave',
  'senha|palavra[- ]passe|parola|parolă|wachtwoord|lösenord|adgangskode|kodeord|passord|salasana|lykilorð',
  'hasło|haslo|heslo|jelszó|jelszo|lozinka|geslo|şifreniz|şifre|sifre|fjalëkalimi|fjalekalimi|parool|slaptažodis|parole',
  'пароль|парола|лозинка|шифра|κωδικός|κωδικος|סיסמה|كلمة المرور|كلمة السر|(?:ال)?باسورد|الرقم السري|رمز عبور|پاسورد',
  'पासवर्ड|kata sandi|mật khẩu|密码|密碼|パスワード|비밀번호|รหัสผ่าน',
].join('|');
const USERNAME =
  'user ?name|user|login|identifiant|utilisateur|usuario|usuário|utilizador|benutzername|اسم المستخدم';
const PORT = 'port|porta|porto|puerto|poort|порт|θύρα|المنفذ|منفذ';

/** Stars, bullets, frames and emoji. */
const ORNAMENT = '[^\\p{L}\\p{N}\\n]*';
const BLANKS = '[^\\S\\n]*';
const WORD = "[\\p{L}\\p{M}'’()-]+";
const WORDS = `(?:${WORD}[^\\S\\n]+){0,4}${WORD}`;
const COLON = `[*_~\`]*${BLANKS}[*_~\`]*[:：=]`;
/** In "User: ann, Password: abc", the comma is no part of the name. */
const VALUE = '(?=\\S*[\\p{L}\\p{N}])(\\S+?)(?=\\s|$|[,;][^\\S\\n]+\\S)';
/** "Label: value", or the value below its label. A value is no label itself: "Your login:" above "Name: ann" is a heading. */
const PAIR = new RegExp(
  `(?<![\\p{L}\\p{M}\\p{N}.@_'’()-])(${WORDS})${COLON}[*_~\`]*` +
    `(?:${BLANKS}(?!${WORD}${COLON}(?:\\s|$))|\\s*\\n\\s*(?!${ORNAMENT}${WORDS}${COLON}))${VALUE}`,
  'gu',
);
const DATE = /^\d{1,4}[./-]\w+[./-]\d{2,4}$/;
/** Stands for a link where the login is looked for. It is no value. */
const LINK_MARK = '\uFFFC';
/** Letters that only set the direction of writing, or join others. */
const INVISIBLE = /\p{Cf}|\p{Variation_Selector}/gu;
const MAC_ADDRESS = /(?<![\da-f:-])[\da-f]{2}(?:[:-][\da-f]{2}){5}(?![\da-f:-])/i;
/** No television has such an address. Portals may name a password for adult films, and something like a name before it. */
const MAC_OF_SET_TOP_BOX = /^00.1a.79/i;
/** The links of some M3U lists contain the MAC address of the box that they were made for. */
const LIST_LINK = /\.m3u8?(?:$|[?&#])|\/get\.php(?:$|\?)|[?&]type=m3u/i;
export const isListLink = (link: string) => LIST_LINK.test(link);
/** The word "portal" alone is not enough, because some providers call their order page that. */
const PORTAL_LINK = /\/c\/?$|\/stalker_portal|\/portal\.php/i;
const APPLICATION = /\.(?:apk|aab|xapk|ipa|exe|msi|dmg|pkg|deb|zip|rar)(?:$|[?#])/i;
const BARE_ADDRESS = /(?<![a-z\d.-])(?:[a-z\d-]+\.)+[a-z\d-]+(?::\d+(?:\/\S*)?|\/\S+)/i;
/** Only beside a login: "8.30" and "Enjoy.Bye" look like this, too. */
const BARE_HOST = /(?<![\w@.-])(?:(?:\d{1,3}\.){3}\d{1,3}|(?:[a-z\d-]+\.)+[a-z]{2,})(?![\w@.-])/i;

/** Somebody may paste a whole M3U file, which would take minutes. */
const LONGEST_MESSAGE = 30_000;

export interface PastedSubscription {
  readonly type: PlaylistType;
  readonly link: string;
  readonly login: XtreamLink | null;
  /** With one, the link is that of a portal. */
  readonly macAddress: string | null;
}

/**
 * Reads the address, and the login or the MAC address if there is one, from pasted text. Returns null when it
 * has no address.
 */
export function readPastedText(text: string): PastedSubscription | null {
  const message = withoutEntities(withoutTags(text)).slice(0, LONGEST_MESSAGE);
  const plain = withWholeLink(message.replace(INVISIBLE, '').normalize());
  const links = linksIn(plain);
  const rest = links.reduce((text, link) => text.replace(link, LINK_MARK), plain);
  for (const link of [...links, ...(BARE_ADDRESS.exec(rest) ?? [])]) {
    const login = parseXtreamLink(link);
    if (login) return { type: 'xtream', link, login, macAddress: null };
  }
  const pairs = pairsIn(rest);
  const account = readLogin(rest, pairs);
  const address = findAddress(rest, links, account);
  if (!address) return null;
  const link = withPort(address, labelled(PORT, rest, pairs)?.value);
  const [macAddress] = MAC_ADDRESS.exec(isListLink(link) ? plain.replace(link, ' ') : plain) ?? [];
  // Beside a login it is that of the television on which the provider has set up an application.
  const isOfTelevision =
    account &&
    typeOfAddress(link) === 'xtream' &&
    (pairs.some((pair) => isLabelled(USERNAME, pair)) || !MAC_OF_SET_TOP_BOX.test(macAddress ?? ''));
  if (macAddress && !isOfTelevision) return { type: 'macPortal', link, login: null, macAddress };
  return {
    type: account ? 'xtream' : typeOfAddress(link),
    link,
    login: account && { baseUrl: normalizeUrl(link), ...account },
    macAddress: null,
  };
}

/** The text may have been copied from an e-mail's HTML source. Alone, "<b>" can stand in a password. */
const withoutTags = (text: string) =>
  /<br\b|<\/[a-z]/i.test(text)
    ? text.replace(/<a\s[^<>]*?href="([^"<>]*)"[^<>]*>/gi, '\n$1\n').replace(/<[/!]?[a-z][^<>]*>/gi, '\n')
    : text;

/** A list has a path. An address without one is that of a server. */
export function typeOfAddress(link: string): PlaylistType {
  const url = parseAddress(normalizeUrl(link));
  return url?.pathname === '/' && url.search + url.hash === '' ? 'xtream' : 'm3u';
}

type Account = Pick<XtreamLink, 'username' | 'password'>;

interface Pair {
  readonly label: string;
  readonly value: string;
  readonly at: number;
}

const pairsIn = (text: string) =>
  Array.from(text.matchAll(PAIR), ({ 1: label = '', 2: value = '', index: at }): Pair => {
    return { label, value: withoutStars(value), at };
  });

/** Also "Your password is: abc". */
const isLabelled = (words: string, { label }: Pair) =>
  new RegExp(`(?<![\\p{L}\\p{N}])(?:${words})(?: (?:is|est|es|ist|é|è))?$`, 'iu').test(label);

/** The first pair with such a label, or else "label value", "label → value" or a value below its label in lines of their own. */
function labelled(words: string, text: string, pairs: readonly Pair[]): Pair | null {
  const pair = pairs.find((each) => isLabelled(words, each));
  if (pair) return pair;
  const line = new RegExp(`^${ORNAMENT}(${words})${ORNAMENT}\\s+(\\S*[^\\s:：])\\s*$`, 'imu').exec(text);
  return line && { label: line[1]!, value: withoutStars(line[2]!), at: line.index };
}

function readLogin(text: string, pairs: readonly Pair[]): Account | null {
  const password = labelled(PASSWORD, text, pairs);
  if (!password) return null;
  const isName = (pair: Pair) =>
    !isLabelled(`${PASSWORD}|${PORT}`, pair) && !DATE.test(pair.value) && !isAddress(pair.value, text);
  const at = pairs.indexOf(password);
  const username =
    pairs.find((pair) => isLabelled(USERNAME, pair))?.value ??
    (at < 0
      ? wordBefore(text.slice(0, password.at))
      : (pairs.slice(0, at).findLast(isName) ?? pairs.slice(at).find(isName))?.value);
  return username ? { username, password: password.value } : null;
}

/** Beside the address of a server, "ann.lee" is a name. */
function isAddress(value: string, text: string) {
  const isWhole = (pattern: RegExp) => pattern.exec(value)?.[0] === value;
  const hasServer = text.includes(LINK_MARK) || BARE_ADDRESS.test(text);
  return MAC_ADDRESS.test(value) || isWhole(BARE_ADDRESS) || (!hasServer && isWhole(BARE_HOST));
}

function wordBefore(text: string) {
  const word = text.split(/\s+/).findLast((part) => /[\p{L}\p{N}]/u.test(part));
  return word && withoutStars(word.replace(/^\p{L}+[:=：]/u, ''));
}

/** Messengers and Markdown put them around words, as people do with quotes. Inside a password they belong to it. */
const withoutStars = (value: string) => value.replace(/^([*_~`"]+)(.+)\1$/, '$2');

function findAddress(text: string, links: readonly string[], account: Account | null) {
  const isServer = (link: string) => {
    const url = parseAddress(normalizeUrl(link));
    return url !== null && !isStoreLink(url) && !APPLICATION.test(link);
  };
  const servers = links.filter(isServer);
  const rest = account ? text.replace(account.username, ' ').replace(account.password, ' ') : text;
  const [bare] = BARE_ADDRESS.exec(rest) ?? (account && BARE_HOST.exec(rest)) ?? [];
  // A login and a MAC address belong to a server; without them, the message is about a list. Other links may come first,
  // such as that of an order or of the guide.
  const isForServer = account !== null || MAC_ADDRESS.test(text);
  const worthOf = (link: string) => {
    const isList = isListLink(link);
    if (isList || !isForServer) return Number(isList && !isForServer);
    const [hasPort, isBare] = [/^\w+:\/\/[^/]+:\d/.test(link), typeOfAddress(link) === 'xtream'];
    return 4 * Number(PORTAL_LINK.test(link)) + 2 * Number(hasPort) + Number(isBare);
  };
  const [best] = servers.filter(worthOf).sort((one, other) => worthOf(other) - worthOf(one));
  // With the last one, the form says what is wrong with it.
  return best ?? (account && bare) ?? servers[0] ?? bare ?? links[0];
}

const withPort = (link: string, port = '') =>
  /^\d{2,5}$/.test(port) && !/^(?:https?:\/\/)?[^/]*:\d/i.test(link)
    ? link.replace(/^(?:https?:\/\/)?[^/]+/i, `$&:${port}`)
    : link;
