import { isRecord } from './profile.ts';

/** Which sound and subtitles a viewer wants for one stream. What is left out was not chosen. */
export interface TrackChoice {
  readonly audioLang?: string;
  readonly audioTitle?: string;
  /** `SUBTITLES_OFF` when the viewer wants none: `subEnabled` is false, too, when he never chose. */
  readonly subLang?: string;
  readonly subTitle?: string;
  readonly subEnabled: boolean;
  /** Subtitles that were fetched from elsewhere. */
  readonly extSubLang?: string;
  readonly extSubFileId?: number;
  readonly extSubScopeKey?: string;
}
export const SUBTITLES_OFF = 'off';

/** What tells a track from the others of a stream, and is the same at the next opening. */
interface TrackNames {
  readonly language: string | null;
  readonly title: string | null;
}

const TEXTS = ['audioLang', 'audioTitle', 'subLang', 'subTitle', 'extSubLang', 'extSubScopeKey'] as const;

export function readTrackChoice(value: unknown): TrackChoice | null {
  if (!isRecord(value)) return null;
  const texts = TEXTS.filter((name) => typeof value[name] === 'string').map((name) => [name, value[name]]);
  return {
    ...Object.fromEntries(texts),
    ...(typeof value.extSubFileId === 'number' && { extSubFileId: Math.trunc(value.extSubFileId) }),
    subEnabled: value.subEnabled === true,
  };
}

const NOTHING_CHOSEN: TrackChoice = { subEnabled: false };

/** Language and title go together: what the new track lacks is not kept from the one before. */
export function withAudio(saved: TrackChoice | null, { language, title }: TrackNames): TrackChoice {
  const { audioLang, audioTitle, ...rest } = saved ?? NOTHING_CHOSEN;
  return { ...rest, ...(language && { audioLang: language }), ...(title && { audioTitle: title }) };
}

/** Of the stream's own subtitles; null for none. */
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
