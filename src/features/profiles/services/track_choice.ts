import { isRecord } from './profile.ts';

/** Which sound and subtitles a viewer wants for one stream. What is left out was not chosen. */
export interface TrackChoice {
  readonly audioLang?: string;
  readonly audioTitle?: string;
  readonly subLang?: string;
  readonly subTitle?: string;
  readonly subEnabled: boolean;
  /** Subtitles that were fetched from elsewhere. */
  readonly extSubLang?: string;
  readonly extSubFileId?: number;
  readonly extSubScopeKey?: string;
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

/** What was chosen now stands over what was saved before. */
export function mergeTrackChoice(
  saved: TrackChoice | null,
  chosen: Partial<TrackChoice>,
  { clearsExternalSubtitle = false } = {},
): TrackChoice {
  const merged = { subEnabled: false, ...saved, ...chosen };
  if (!clearsExternalSubtitle) return merged;
  const { extSubLang, extSubFileId, extSubScopeKey, ...rest } = merged;
  return rest;
}
