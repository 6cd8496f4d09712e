import type { i18n } from 'i18next';
import { isRefusal } from '#text/provider_agents.ts';
import { PLAYLIST_KINDS } from '../playlist_kinds.ts';
import type { LinkDiagnosisResult } from './link_diagnosis_result.ts';

/** Returns a translated message, or null when the diagnosis adds nothing. */
export function localizedDiagnosisMessage(
  { t, language }: Pick<i18n, 't' | 'language'>,
  { kind, code = '', type, host, expiresAt }: LinkDiagnosisResult,
) {
  const example = PLAYLIST_KINDS[type].exampleLink;
  switch (kind) {
    case 'dns_not_found':
      return host
        ? t('addPlaylist.diagnosis.dnsNotFound', { host })
        : t('addPlaylist.diagnosis.dnsNotFoundNoHost');
    case 'not_a_playlist':
      if (code === 'no_entries') return t('addPlaylist.diagnosis.emptyPlaylist');
      if (code === 'stream') return t('addPlaylist.diagnosis.notAPlaylistStream', { example });
      if (code === 'file') return t('addPlaylist.diagnosis.notALink');
      if (code === 'store') return t('addPlaylist.diagnosis.notAPlaylistStore', { example });
      if (['scheme', 'no_host', 'malformed'].includes(code))
        return t('addPlaylist.diagnosis.malformedLink', { example });
      if (type === 'xtream') return t('addPlaylist.diagnosis.notAServer', { example });
      return t('addPlaylist.diagnosis.notAPlaylist', { example });
    case 'credentials_refused':
      return t('addPlaylist.diagnosis.credentialsRefused');
    case 'expired':
      return expiresAt
        ? t('addPlaylist.diagnosis.expiredOn', {
            date: expiresAt.toLocaleDateString(language, { dateStyle: 'medium' }),
          })
        : t('addPlaylist.diagnosis.expired');
    case 'bot_checkpoint':
      return t('addPlaylist.diagnosis.botCheckpoint');
    case 'unreachable':
      if (!isRefusal(Number(code.slice(5)))) return t('addPlaylist.diagnosis.unreachable');
      // Servers that answer "403" are there. Trying again helps only with lists.
      return t(type === 'm3u' ? 'error.PLAYLIST_LIST_REFUSED' : 'addPlaylist.diagnosis.refused');
    case 'untrusted':
      return t('addPlaylist.diagnosis.untrusted');
    case 'ok_on_device':
    case 'unknown':
      return null;
  }
}

/** Backend error codes that need no further diagnosis. */
const PLAIN_CODES = [
  'PLAYLIST_DUPLICATE',
  'PLAYLIST_VALIDATION_BUSY',
  'PLAYLIST_BANNED',
  'PLAYLIST_EXPIRED',
  'RATE_LIMITED',
  'VALIDATION_ERROR',
  'FORBIDDEN',
];
export const isDiagnosableError = (backendCode: string | null) => !PLAIN_CODES.includes(backendCode ?? '');
