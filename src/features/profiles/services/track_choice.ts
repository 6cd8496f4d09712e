import type * as Api from '#api/index.ts';
import { isObject } from '#core/read_values.ts';

/** The audio and subtitles that a viewer chose for one stream. A missing field means no choice. */
export interface TrackChoice {
  readonly audioLang?: string;
  readonly audioTitle?: string;
  /**
   * `SUBTITLES_OFF` when the viewer turned them off. `subEnabled` cannot say so, as it is
   * also false without a choice.
   */
  readonly subLang?: string;
  readonly subTitle?: string;
  readonly subEnabled: boolean;
  /** Subtitles that were fetched from elsewhere. */
  readonly extSubLang?: string;
  readonly extSubFileId?: number;
  readonly extSubScopeKey?: string;
}
export const SUBTITLES_OFF = 'off';

/** The fields that identify a track within a stream, also the next time it is opened. */
export interface TrackNames {
  readonly language: string | null;
  readonly title: string | null;
}

const TEXTS = ['audioLang', 'audioTitle', 'subLang', 'subTitle', 'extSubLang', 'extSubScopeKey'] as const;

export function readTrackChoice(value: unknown): TrackChoice | null {
  if (!isObject(value)) return null;
  const row: Api.Unread<Api.TrackChoice> = value;
  const texts = TEXTS.filter((name) => typeof row[name] === 'string').map((name) => [name, row[name]]);
  return {
    ...Object.fromEntries(texts),
    ...(typeof row.extSubFileId === 'number' && { extSubFileId: Math.trunc(row.extSubFileId) }),
    subEnabled: row.subEnabled === true,
  };
}

const NOTHING_CHOSEN: TrackChoice = { subEnabled: false };

/** Replaces language and title together, so nothing is left over from the previous track. */
export function withAudio(saved: TrackChoice | null, { language, title }: TrackNames): TrackChoice {
  const { audioLang, audioTitle, ...rest } = saved ?? NOTHING_CHOSEN;
  return { ...rest, ...(language && { audioLang: language }), ...(title && { audioTitle: title }) };
}

/** Records one of the stream's embedded subtitles, or none for null. */
export function withSubtitle(saved: TrackChoice | null, track: TrackNames | null): TrackChoice {
  const { audioLang, audioTitle } = saved ?? NOTHING_CHOSEN;
  const { language, title } = track ?? { language: SUBTITLES_OFF, title: null };
  return {
    ...(audioLang && { audioLang }),
    ...(audioTitle && { audioTitle }),
    ...(language && { subLang: language }),
    ...(title && { subTitle: title }),
    subEnabled: track !== null,
  };
}
