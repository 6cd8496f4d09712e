import { normalizeUrl, parseAddress } from '#provider/normalize_url.ts';
import { isStoreLink } from './diagnosis/precheck_link.ts';
import type { PlaylistType } from './playlist.ts';
import { linksIn, parseXtreamLink, withWholeLink, type XtreamLink } from './playlist_links.ts';

/** Providers write in any language. The name for a user needs no such list: it stands before the password. */
const PASSWORD = [
  'password|passwort|passwd|passcode|pass|pwd|kennwort|mot de passe|contraseña|contrasena|contrasenya|clave',
  'senha|palavra[- ]passe|parola|parolă|wachtwoord|lösenord|adgangskode|kodeord|passord|salasana|lykilorð',
  'hasło|haslo|heslo|jelszó|jelszo|lozinka|geslo|şifre|sifre|fjalëkalimi|fjalekalimi|parool|slaptažodis|parole',
  'пароль|парола|лозинка|шифра|κωδικός|κωδικος|סיסמה|كلمة المرور|كلمة السر|الرقم السري|رمز عبور|پاسورد',
  'पासवर्ड|kata sandi|mật khẩu|密码|密碼|パスワード|비밀번호|รหัสผ่าน',
].join('|');
const USERNAME =
  'user ?name|user|login|identifiant|utilisateur|usuario|usuário|utilizador|benutzername|اسم المستخدم';
const PORT = 'port|porta|porto|puerto|poort|порт|θύρα|المنفذ|منفذ';

/** Stars, bullets, frames and emoji. */
const ORNAMENT = '[^\\p{L}\\p{N}\\n]*';
/** Letters that only set the direction of writing, or join others. */
const INVISIBLE = /\p{Cf}|\p{Variation_Selector}/gu;
const MAC_ADDRESS = /(?<![\da-f:-])[\da-f]{2}(?:[:-][\da-f]{2}){5}(?![\da-f:-])/i;
/** The links of some M3U lists contain the MAC address of the box that they were made for. */
const LIST_LINK = /\.m3u8?(?:$|[?&#])|\/get\.php(?:$|\?)|[?&]type=m3u/i;
const APPLICATION = /\.(?:apk|aab|xapk|ipa|exe|msi|dmg|pkg|deb|zip|rar)(?:$|[?#])/i;
const BARE_ADDRESS = /(?:[a-z\d-]+\.)+[a-z\d-]+(?::\d+(?:\/\S*)?|\/\S+)/i;
/** Only beside a login: "8.30" and "Enjoy.Bye" look like this, too. */
const BARE_HOST = /(?<![\w@.-])(?:(?:\d{1,3}\.){3}\d{1,3}|(?:[a-z\d-]+\.)+[a-z]{2,})(?![\w@.-])/i;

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
  // The text may have been copied from an e-mail's HTML source.
  const plain = withWholeLink(text.replaceAll('&amp;', '&').replace(INVISIBLE, '').normalize());
  const links = linksIn(plain);
  for (const link of [...links, ...(BARE_ADDRESS.exec(without(links, plain)) ?? [])]) {
    const login = parseXtreamLink(link);
    if (login) return { type: 'xtream', link, login, macAddress: null };
  }
  const account = readLogin(without(links, plain));
  const address = findAddress(plain, links, account);
  if (!address) return null;
  const link = withPort(address, plain);
  const [macAddress] = MAC_ADDRESS.exec(LIST_LINK.test(link) ? plain.replace(link, ' ') : plain) ?? [];
  if (macAddress) return { type: 'macPortal', link, login: null, macAddress };
  return {
    type: account ? 'xtream' : typeOfAddress(link),
    link,
    login: account && { baseUrl: normalizeUrl(link), ...account },
    macAddress: null,
  };
}

const without = (parts: readonly string[], text: string) =>
  parts.reduce((rest, part) => rest.replace(part, ' '), text);

/** A list has a path. An address without one is that of a server. */
export function typeOfAddress(link: string): PlaylistType {
  const url = parseAddress(normalizeUrl(link));
  return url?.pathname === '/' && url.search === '' ? 'xtream' : 'm3u';
}

type Account = Pick<XtreamLink, 'username' | 'password'>;

function readLogin(text: string): Account | null {
  const found = labelled(PASSWORD, text);
  if (!found) return null;
  const username =
    labelled(USERNAME, text, { needsColon: true })?.value ?? lastValue(text.slice(0, found.at));
  return username ? { username, password: found.value } : null;
}

/** Finds "Label: value" anywhere, and "label value", "label → value" or a value below its label in lines of their own. */
function labelled(words: string, text: string, { needsColon = false } = {}) {
  // In "User: ann, Password: abc", the comma is no part of the name.
  const value = '(\\S+?)(?=\\s|$|[,;][^\\S\\n]+\\S)';
  const anywhere = new RegExp(`(?<![\\p{L}\\p{N}])(?:${words})[*_~\`\\s]*[:=：][*_~\`]*\\s*${value}`, 'iu');
  const ownLine = new RegExp(`^${ORNAMENT}(?:${words})${ORNAMENT}\\s+(\\S+)\\s*$`, 'imu');
  const match = anywhere.exec(text) ?? (needsColon ? null : ownLine.exec(text));
  return match && { at: match.index, value: withoutStars(match[1]!) };
}

function lastValue(text: string) {
  const word = text.split(/\s+/).findLast((part) => /[\p{L}\p{N}]/u.test(part));
  return word && withoutStars(word.replace(/^\p{L}+[:=：]/u, ''));
}

/** Messengers and Markdown put them around words. Inside a password they belong to it. */
const withoutStars = (value: string) => value.replace(/^([*_~`]+)(.+)\1$/, '$2');

function findAddress(text: string, links: readonly string[], account: Account | null) {
  const isServer = (link: string) => {
    const url = parseAddress(normalizeUrl(link));
    return url !== null && !isStoreLink(url) && !APPLICATION.test(link);
  };
  const rest = without([...links, ...(account ? [account.username, account.password] : [])], text);
  return (
    // Beside a login, a web page of the provider may come first. Servers often name their port.
    (account && links.find((link) => isServer(link) && /^\w+:\/\/[^/]+:\d/.test(link))) ??
    links.find(isServer) ??
    BARE_ADDRESS.exec(rest)?.[0] ??
    (account && BARE_HOST.exec(rest)?.[0]) ??
    // The form says what is wrong with it.
    links[0]
  );
}

/** Joins a port that stands on a line of its own. */
function withPort(link: string, text: string) {
  const [, port] = new RegExp(`^${ORNAMENT}(?:${PORT})${ORNAMENT}(\\d{2,5})\\s*$`, 'imu').exec(text) ?? [];
  return port && !/^(?:https?:\/\/)?[^/]*:\d/i.test(link)
    ? link.replace(/^(?:https?:\/\/)?[^/]+/i, `$&:${port}`)
    : link;
}
