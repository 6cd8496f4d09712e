/*
 * Turns playlist details, failures and figures about content speed into translation keys, tones
 * and positions. The functions hold no state and return keys instead of text, so the caller
 * translates. The obstacle is meant to be asked before loading, the error key after a failed load.
 */
import { BackendRefusal } from '#core/net/response_envelope.ts';
import { PLAYLIST_KINDS } from '#features/playlists';
import type { Failure } from '#platform/contract.ts';
import type { DelayDistribution } from '../../records/content_speed.ts';
import type { DetailedPlaylist } from '../../records/detailed_playlist.ts';
import { TONES } from '../tones.ts';

/** Why the backend cannot tell how quickly films reach the playlist; null if it can. */
export function contentSpeedObstacle({ type, hasFilmData }: Pick<DetailedPlaylist, 'type' | 'hasFilmData'>) {
  // The kind is checked first, so a kind without this feature is named as the reason even if film
  // data is missing too.
  if (!type || PLAYLIST_KINDS[type].lacks.contentSpeed) return 'featureSupport.notAvailableShort';
  return hasFilmData ? null : 'contentSpeed.noReleaseDates';
}

export function contentSpeedErrorKey(failure: Failure) {
  // Failures that are not a refusal by the backend carry no reason to look at; a format failure
  // means that an answer came but could not be used.
  if (!(failure instanceof BackendRefusal))
    return failure.code === 'format' ? 'contentSpeed.analysisError' : 'contentSpeed.serverUnavailable';
  const code = failure.reason?.toUpperCase() ?? '';
  if (code === 'PROVIDER_REFUSES_SERVER') return 'contentSpeed.needsCatalog';
  if (code === 'NO_RECENT_MOVIES') return 'contentSpeed.noRecentMovies';
  // The underscores and ends of the code mark whole words: `RATE_LIMITED` matches, `GENERATED`
  // does not, although it contains `RATE`.
  if (failure.status === 429 || /(^|_)(RATE|BUDGET|EXHAUSTED|LIMIT(ED)?)(_|$)/.test(code))
    return 'contentSpeed.rateLimited';
  if (failure.status > 500 || /TIMEOUT|ECONNREFUSED|UNAVAILABLE/.test(code))
    return 'contentSpeed.serverUnavailable';
  return 'contentSpeed.analysisError';
}

export function gradeOf(rating: string) {
  if (rating === '' || rating === 'N/A')
    return { letter: '?', tone: TONES.grey, description: 'contentSpeed.insufficientData' } as const;
  // Only the first letter counts, so `b+` is graded as B.
  const letter = rating.charAt(0).toUpperCase();
  if (letter === 'A')
    return { letter, tone: TONES.green, description: 'contentSpeed.addedVeryQuickly' } as const;
  if (letter === 'B')
    return { letter, tone: TONES.indigo, description: 'contentSpeed.addedQuickly' } as const;
  if (letter === 'C')
    return { letter, tone: TONES.amber, description: 'contentSpeed.standardDelay' } as const;
  return {
    letter,
    tone: 'DF'.includes(letter) ? TONES.red : TONES.grey,
    description: 'contentSpeed.highDelay',
  } as const;
}

/**
 * The upper bounds are inclusive: a median of 7 days is green, 21 is indigo, 45 is amber and 46 is
 * red.
 */
export function delayTone(medianDays: number) {
  if (medianDays <= 7) return TONES.green;
  if (medianDays <= 21) return TONES.indigo;
  return medianDays <= 45 ? TONES.amber : TONES.red;
}

/** Where a delay lies between the shortest and the longest one, in percent. */
export const positionOf = (days: number, { min, max }: DelayDistribution) =>
  max > min ? (100 * (days - min)) / (max - min) : 50;
