import { normalizeUrl, parseAddress } from '#provider/normalize_url.ts';
import type { PlaylistType } from '../playlist.ts';
import type { LinkDiagnosisResult } from './link_diagnosis_result.ts';

/** People sometimes paste the address of an app store or a messaging service by mistake. */
const STORE_HOSTS = [
  'apple.com',
  'play.google.com',
  'apps.microsoft.com',
  'korvello.com',
  'iptvsmarters.com',
  'tivimate.com',
  'youtube.com',
  'youtu.be',
  'facebook.com',
  'instagram.com',
  'tiktok.com',
  't.me',
  'telegram.me',
  'telegram.org',
  'wa.me',
  'whatsapp.com',
];

/** "/home/anna/list.m3u", "C:\\list.m3u" or "file:///list.m3u" */
export const isFile = (link: string) => /^(?:file:|~?\.{0,2}\/(?!\/)|[a-z]:[\\/])/i.test(link.trim());

/** Checks the form of a link without a request. Returns null when it looks valid. */
export function precheckLink(type: PlaylistType, link: string): LinkDiagnosisResult | null {
  const address = normalizeUrl(link);
  if (address === '') return null;
  const wrong = (code: string): LinkDiagnosisResult => ({ kind: 'not_a_playlist', code, type });
  if (isFile(link)) return wrong('file');
  if (/^https?:\/\/+([?#]|$)/i.test(address)) return wrong('no_host');
  const url = parseAddress(address);
  if (!url) return wrong('malformed');
  const { protocol, hostname } = url;
  if (protocol !== 'http:' && protocol !== 'https:') return wrong('scheme');
  // "http://https://tv.example" and "http//tv.example"
  if (['http', 'https', 'www'].includes(hostname)) return wrong('scheme');
  return isStoreLink(url) ? wrong('store') : null;
}

export const isStoreLink = ({ hostname, pathname }: URL) =>
  STORE_HOSTS.some((host) => hostname === host || hostname.endsWith(`.${host}`)) &&
  !/(\.m3u8?|get\.php)$/i.test(pathname);
