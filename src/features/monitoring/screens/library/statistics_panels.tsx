/*
 * Holds three panels of library statistics: languages, guide coverage, and a collection of replay,
 * age and metadata figures. Each takes the analytics as they are, possibly undefined, and answers
 * missing data with a notice or a card that says so. They keep no state, so what they show follows
 * directly from the analytics and the current language.
 */
import type { ParseKeysWithoutVariables } from 'i18next';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { AppIcon, type Glyph } from '#kit/theme/app_icon.tsx';
import type { LibraryAnalytics } from '../../records/library_analytics.ts';
import { Bar, CardHeading, MonitoringCard, Notice, Pill } from '../cards.tsx';
import { clampPercent, formatCompactCount, formatDays } from '../formats.ts';
import { flagOf } from '../server_country.ts';
import { TONES } from '../tones.ts';
import styles from './library.module.css';
import { languageShares } from './library_rules.ts';
import { Ring } from './ring.tsx';

interface Props {
  analytics: LibraryAnalytics | undefined;
}

/**
 * Looked up by the lower-case codes that languageShares returns, so keys must be lower case too.
 * An entry without a tone is drawn in grey, and a language that is not listed gets a globe and its
 * code in capitals.
 */
const LANGUAGES = new Map<string, { region: string; tone?: string }>([
  ['fr', { region: 'FR', tone: '#3b82f6' }],
  ['en', { region: 'GB', tone: '#ef4444' }],
  ['es', { region: 'ES', tone: '#f59e0b' }],
  ['ar', { region: 'SA', tone: '#10b981' }],
  ['de', { region: 'DE', tone: '#fbbf24' }],
  ['it', { region: 'IT', tone: '#22c55e' }],
  ['pt', { region: 'PT', tone: '#06b6d4' }],
  ['tr', { region: 'TR', tone: '#ec4899' }],
  ['nl', { region: 'NL', tone: '#ff9f0a' }],
  ['pl', { region: 'PL', tone: '#8b5cf6' }],
  ['ru', { region: 'RU' }],
  ['ja', { region: 'JP' }],
  ['ko', { region: 'KR' }],
  ['zh', { region: 'CN' }],
]);
/**
 * The keys are matched exactly against the coverage status of the analytics. Any other status
 * falls back to the unknown grade.
 */
const GRADES = new Map<string, { label: ParseKeysWithoutVariables; tone: string; glyph: Glyph }>([
  ['excellent', { label: 'library.excellentCoverage', tone: '#34d399', glyph: 'star' }],
  ['good', { label: 'library.goodCoverage', tone: '#60a5fa', glyph: 'rate' }],
  ['fair', { label: 'library.fairCoverage', tone: '#fbbf24', glyph: 'unchanged' }],
  ['low', { label: 'library.limitedCoverage', tone: '#f97316', glyph: 'warning' }],
  ['none', { label: 'library.noCoverage', tone: '#ef4444', glyph: 'notSupported' }],
]);
const UNKNOWN_GRADE = { label: 'library.unknown', tone: TONES.grey, glyph: 'unknown' } as const;
const GOOD = '#34d399';

export function LanguageBreakdownPanel({ analytics }: Props) {
  const { t, i18n } = useTranslation();
  // Entries under "other" are left out before the shares are worked out. With 60 French, 30
  // English and 10 other items, French gets 60 / 90 = 67% and English 33%, which is why the card
  // carries a note about identified languages.
  const shares = languageShares(analytics?.languages ?? {});
  // Reached without analytics, and also when no item has a known language.
  if (shares.length === 0) return <Notice icon="language" text={t('library.noLanguages')} />;
  // Names languages in the language of the app. Its lookup throws a RangeError for a malformed
  // code, so below it is asked only about codes listed in LANGUAGES.
  const names = new Intl.DisplayNames(i18n.language, { type: 'language' });
  return (
    <MonitoringCard>
      <p className={styles.note}>
        <AppIcon glyph="information" size={14} />
        {t('library.identifiedLanguagesOnly')}
      </p>
      {shares.map(({ code, count, share }) => {
        const language = LANGUAGES.get(code);
        return (
          <div key={code} className={styles.language} style={{ '--tone': language?.tone ?? TONES.grey }}>
            <p className={styles.entry}>
              {language ? flagOf(language.region) : '🌐'}
              <span>{language ? names.of(code) : code.toUpperCase()}</span>
              <small>{formatCompactCount(count)}</small>
              <Pill>{share}%</Pill>
            </p>
            <Bar percent={share} />
          </div>
        );
      })}
    </MonitoringCard>
  );
}

/**
 * The grade gives the card, the arc and the pill their look, while the percentage sets the length
 * of the arc and the figure in its centre.
 */
export function GuideCoveragePanel({ analytics }: Props) {
  const { t } = useTranslation();
  const coverage = analytics?.epgCoverage;
  // A total of zero is treated like missing data, so an empty library does not show up as 0%
  // coverage.
  if (!coverage?.total)
    return <Notice icon="guide" text={t('library.noEpgData')} detail={t('library.dataAfterSync')} />;
  // Keeps the figure and the arc between 0 and 100, and both use this one value.
  const share = clampPercent(coverage.percentage);
  // The tone follows the status in the analytics, not the percentage: "good" is blue whatever the
  // share. The statistics card on the details page picks its tone from the percentage instead.
  const { label, tone, glyph } = GRADES.get(coverage.status) ?? UNKNOWN_GRADE;
  return (
    <MonitoringCard tone={tone} className={styles.coverage}>
      <Ring size={160} stroke={12} arcs={[{ share, tone }]} glows>
        <strong dir="ltr">
          {share}
          <small>%</small>
        </strong>
      </Ring>
      <p className={styles.note}>{t('library.epgCoverage')}</p>
      <div className={styles.figures}>
        <Figure value={formatCompactCount(coverage.withEpg)} label={t('library.withEpg')} tone={GOOD} />
        <Figure
          value={formatCompactCount(coverage.withoutEpg)}
          label={t('library.withoutEpg')}
          tone={TONES.grey}
        />
      </div>
      <Pill glyph={glyph}>{t(label)}</Pill>
    </MonitoringCard>
  );
}

export function LibraryMorePanel({ analytics }: Props) {
  const { t, i18n } = useTranslation();
  // Only missing analytics replace the whole panel. Once they are there all three cards appear,
  // and each says for itself when its own part is missing.
  if (!analytics)
    return (
      <Notice icon="analysis" text={t('library.statsUnavailable')} detail={t('library.dataAfterSync')} />
    );
  const { catchupStats: replay, contentAgeStats: age, metadataCompleteness: richness } = analytics;
  // Each name is used three times: as the end of a translation key, as the field with the count
  // and, with "Percent" added, as the field with the share. For example, thisMonth also reads
  // thisMonthPercent, so a renamed field has to change here as well.
  const ages = [
    ['thisMonth', GOOD],
    ['thisYear', TONES.blue],
    ['older', TONES.grey],
  ] as const;
  // The double negation turns a missing or zero total into false. A bare 0 would be printed by
  // React, whereas false leaves the card without children and brings up its text for missing data.
  // The average window needs a check of its own, since replays can be counted while their duration
  // is 0.
  return (
    <div className={styles.cards}>
      <StatisticCard
        glyph="restart"
        tone={replay?.total && replay.withCatchup < 1 ? TONES.grey : TONES.channels}
        title={t('playerControls.replays')}
        subtitle={t('library.channelsWithCatchup')}
        trailing={<Pill>{replay?.percentage}%</Pill>}
      >
        {!!replay?.total && (
          <div className={styles.figures}>
            <Figure
              value={formatCompactCount(replay.withCatchup)}
              label={t('library.withReplay')}
              tone={GOOD}
            />
            <Figure
              value={formatCompactCount(replay.withoutCatchup)}
              label={t('library.withoutReplay')}
              tone={TONES.grey}
            />
            {replay.avgDuration > 0 && (
              <Figure
                value={formatDays(replay.avgDuration, i18n.language)}
                label={t('library.avgWindow')}
                tone="#fbbf24"
              />
            )}
          </div>
        )}
      </StatisticCard>
      <StatisticCard glyph="sparkle" tone={TONES.series} title={t('library.catalogFreshness')}>
        {!!age?.total &&
          ages.map(([name, tone]) => (
            <p key={name} className={styles.age}>
              {t(`library.${name}`)}
              <Bar percent={age[`${name}Percent`]} tone={tone} />
              <b style={{ color: tone }}>{formatCompactCount(age[name])}</b>
            </p>
          ))}
      </StatisticCard>
      <StatisticCard
        glyph="facts"
        tone={TONES.movies}
        title={t('library.dataRichness')}
        subtitle={t('library.moviesSeriesAnalyzed', { total: formatCompactCount(richness?.total ?? 0) })}
      >
        {!!richness?.total && (
          <div className={styles.figures}>
            <Figure value={`${richness.posterPercent}%`} label={t('library.poster')} tone={TONES.indigo} />
            <Figure value={`${richness.plotPercent}%`} label={t('mediaDetail.synopsis')} tone="#a78bfa" />
            <Figure value={`${richness.ratingPercent}%`} label={t('library.rating')} tone="#fbbf24" />
          </div>
        )}
      </StatisticCard>
    </div>
  );
}

/** Without children it says that the data is not available. */
function StatisticCard({
  glyph,
  tone,
  title,
  subtitle,
  trailing,
  children,
}: {
  glyph: Glyph;
  tone: string;
  title: string;
  subtitle?: string;
  /**
   * Dropped when there are no children, so a caller may build it from values that are missing in
   * that case, as the replay card does with its percentage.
   */
  trailing?: ReactNode;
  /**
   * Has to be falsy when there is no data. An empty element or an empty array would count as
   * content and suppress the message.
   */
  children: ReactNode;
}) {
  const { t } = useTranslation();
  // The message takes the place of the subtitle, so a subtitle passed along with missing data is
  // not shown.
  return (
    <MonitoringCard tone={tone}>
      <CardHeading glyph={glyph} title={title} subtitle={children ? subtitle : t('library.dataNotAvailable')}>
        {children && trailing}
      </CardHeading>
      {children}
    </MonitoringCard>
  );
}

/**
 * Expects a value that is already formatted, with its unit.
 */
const Figure = ({ value, label, tone }: { value: string; label: string; tone: string }) => (
  <p>
    <b style={{ color: tone }}>{value}</b>
    {label}
  </p>
);
