import { readTitleName } from './title_names.ts';

/** One playable version of a title or channel. */
export interface VersionOption {
  streamId: number;
  /** A label such as "FHD", or the whole name of the version. */
  quality: string;
  /** The provider's name of the version; may be empty. */
  label: string;
  isBackup: boolean;
  rank: number;
  /** False when "SD" is only the default for a name that gives no quality. */
  qualityKnown?: boolean;
  /** Whether the provider keeps what a channel has broadcast. Absent when it does not say. */
  hasArchive?: boolean;
  /** Set when the provider has a guide only for other streams of the channel. */
  lacksGuide?: boolean;
  /** By default those that the label says. */
  languages?: readonly string[] | undefined;
}

type Tier = 8 | 6 | 4 | 2;
type TextName = 'uhd' | 'fhd' | 'hd' | 'sd' | 'unknown';
export type VersionTextKey =
  `playerControls.qualityMenu.${TextName | `${TextName}Hint` | 'multi' | 'subtitled' | 'allUnknownHint'}`;
type Translate = (key: VersionTextKey) => string;

export interface VersionClass {
  shortLabel: string | null;
  menuLabel: string;
  hint: string;
  tier: Tier | null;
}
export interface VersionMenu {
  /** In the order of the options. */
  rows: { menuLabel: string; hint: string; version: VersionClass }[];
  /** A hint that all rows share. Their own hints are then empty. */
  commonHint: string | null;
}

/** Finds one of the words in upper-case text where no letter or digit touches it. */
const qualityTokenPattern = (words: string) => new RegExp(`(^|[^A-Z0-9])(${words})(?=[^A-Z0-9]|$)`);

const TIERS: readonly { tier: Tier; pattern: RegExp; shortLabel: string; text: TextName }[] = [
  { tier: 8, pattern: qualityTokenPattern('4K|UHD|2160P?'), shortLabel: '4K', text: 'uhd' },
  { tier: 6, pattern: qualityTokenPattern('FHD|1080P?|FULL ?HD'), shortLabel: '1080p', text: 'fhd' },
  { tier: 4, pattern: qualityTokenPattern('HD|720P?'), shortLabel: '720p', text: 'hd' },
  { tier: 2, pattern: qualityTokenPattern('SD|480P?|576P?'), shortLabel: 'SD', text: 'sd' },
];
const BADGES: readonly (readonly [pattern: RegExp, badge: string | null])[] = [
  [qualityTokenPattern('HDR'), 'HDR'],
  [qualityTokenPattern('DV|DOLBY ?VISION'), 'Dolby Vision'],
  [qualityTokenPattern('3D'), '3D'],
  [qualityTokenPattern('IMAX'), 'IMAX'],
  [qualityTokenPattern('MULTI'), null], // translated
];

type Labelled = Pick<VersionOption, 'quality' | 'label' | 'qualityKnown' | 'languages'>;

export const hasExplicitQuality = ({ quality, label, qualityKnown }: Labelled) =>
  qualityKnown ?? (quality !== 'SD' || /\b(SD|480p|576p|LQ)\b/i.test(label));

const tierOf = (option: Labelled) => {
  if (!hasExplicitQuality(option)) return null;
  const text = option.quality.toUpperCase();
  return TIERS.find(({ pattern }) => pattern.test(text)) ?? null;
};

/** 4 for 4K, 3 for 1080p, 2 for 720p, 1 for SD: the scale on which the automatic quality moves. */
export const qualityTier = (option: Labelled) => {
  const found = tierOf(option);
  return found && found.tier / 2;
};

/**
 * `language` is that of the application. With it, the languages of a film's or series' version are part of its label,
 * and so are subtitles and the edition.
 */
export function classifyVersion(option: Labelled, translate: Translate, language?: string): VersionClass {
  const text = option.quality.toUpperCase();
  const name = cleanVersionName(option.quality);
  const badges = BADGES.filter(([pattern]) => pattern.test(text)).map(
    ([, badge]) => badge ?? translate('playerControls.qualityMenu.multi'),
  );
  const ofTitle = language ? titleDetails(option, translate, language) : [];
  const details = [...new Set([...(name === null ? [] : [name]), ...badges, ...ofTitle])];
  const found = tierOf(option);
  const textName = found?.text ?? 'unknown';
  const tierLabel = () => translate(`playerControls.qualityMenu.${textName}`);
  return {
    shortLabel: found ? found.shortLabel : (/MULTI|IMAX|3D|HDR|DV/.exec(text)?.[0] ?? null),
    menuLabel: [...(found ? [tierLabel()] : []), ...details].join(' · ') || tierLabel(),
    hint: translate(`playerControls.qualityMenu.${textName}Hint`),
    tier: found?.tier ?? null,
  };
}

function titleDetails({ label, languages }: Labelled, translate: Translate, language: string) {
  const name = readTitleName(label);
  const codes = languages ?? name.languages;
  const isSubtitled = name.isSubtitled && !codes.includes('vostfr');
  return [
    ...languageNames(codes, translate, language),
    ...(isSubtitled ? [translate('playerControls.qualityMenu.subtitled')] : []),
    ...(name.edition ? [name.edition] : []),
  ];
}

function languageNames(codes: readonly string[], translate: Translate, language: string) {
  const names = new Intl.DisplayNames(language, { type: 'language' });
  return codes.map((code) => {
    if (code === 'multi') return translate('playerControls.qualityMenu.multi');
    if (code === 'vostfr' || !/^[a-z]{2}$/.test(code)) return code.toUpperCase();
    const text = code === 'vo' ? 'VO' : (names.of(code === 'br' ? 'pt-BR' : code) ?? code);
    return text.slice(0, 1).toUpperCase() + text.slice(1);
  });
}

/** Returns a version's name without its quality: "Director's Cut (4K)" becomes "Director's Cut". */
export function cleanVersionName(name: string) {
  const rest = name
    .trim()
    .replace(
      /(^|[^A-Za-z0-9])(4K|UHD|2160P?|FHD|1080P?|FULL ?HD|HD|720P?|SD|480P?|576P?|HDR|DV|DOLBY ?VISION|3D|IMAX|MULTI)(?=[^A-Za-z0-9]|$)/gi,
      ' ',
    )
    .replace(/^[\s\-·|/,()[\]]+|(?<![\s\-·|/,()[\]])[\s\-·|/,()[\]]+$/g, '');
  if (rest.length < 3) return null;
  const text = rest === rest.toUpperCase() ? rest.toLowerCase() : rest;
  return text.slice(0, 1).toUpperCase() + text.slice(1);
}

/**
 * With a `language`, as for films and series, versions that would be called alike also have what stands in brackets
 * behind the title. What is left is numbered.
 */
export function buildVersionMenu(
  options: readonly Labelled[],
  translate: Translate,
  language?: string,
): VersionMenu {
  const versions = options.map((option) => classifyVersion(option, translate, language));
  const plain = versions.map(({ menuLabel }) => menuLabel);
  const labels = plain.map((label, at) => {
    const addition = language && isRepeated(plain, at) ? readTitleName(options[at]!.label).addition : null;
    if (!addition) return label;
    return label === translate('playerControls.qualityMenu.unknown') ? addition : `${label} · ${addition}`;
  });
  const sharesHint = versions.length >= 2 && versions.every(({ hint }) => hint === versions[0]!.hint);
  const sharedHint = () =>
    versions.every(({ tier }) => tier === null)
      ? translate('playerControls.qualityMenu.allUnknownHint')
      : versions[0]!.hint;
  const seen = new Map<string, number>();
  const rows = versions.map((version, at) => {
    const label = labels[at]!;
    const count = (seen.get(label) ?? 0) + 1;
    seen.set(label, count);
    return {
      menuLabel: isRepeated(labels, at) ? `${label} · ${count}` : label,
      hint: sharesHint ? '' : version.hint,
      version,
    };
  });
  return { rows, commonHint: sharesHint ? sharedHint() : null };
}

const isRepeated = (labels: readonly string[], at: number) =>
  labels.indexOf(labels[at]!) !== labels.lastIndexOf(labels[at]!);

/** The quality shown beside a channel's name, or null when its stream names give none. */
export function channelQualityLabel({ versions }: { versions: readonly Labelled[] }) {
  const [best] = versions;
  return best && hasExplicitQuality(best) ? best.quality : null;
}
