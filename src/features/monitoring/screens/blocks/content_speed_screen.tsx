/*
 * Loads the content speed of a playlist and shows it as a grade with a card for each origin that
 * has figures. An obstacle found in the details comes before everything else: it prevents the load
 * and replaces the panel. Otherwise the state of the `contentSpeed` resource chooses between the
 * analysis, an error with a retry and a spinner. A category card hands its own props to the
 * details sheet, so both show the same figures.
 */
import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { showFeatureSupportSheet } from '#features/playlists';
import { ActionButton } from '#kit/controls/action_button.tsx';
import { SeeAllButton } from '#kit/controls/small_controls.tsx';
import { RemoteStop } from '#kit/focus/remote_stop.tsx';
import { lightHaptic } from '#kit/motion/haptics.ts';
import { Spinner } from '#kit/motion/spinner.tsx';
import { useRoute } from '#kit/navigation/route_context.ts';
import { SheetPanel } from '#kit/overlays/sheet_panel.tsx';
import { showAdaptiveSheet } from '#kit/overlays/show_adaptive_sheet.tsx';
import { useScreen } from '#kit/screen_context.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import type { ContentSpeedInfo, DelayDistribution } from '../../records/content_speed.ts';
import { Bar, CardHeading, MonitoringCard, Notice, Section, Tappable } from '../cards.tsx';
import { TONES } from '../tones.ts';
import type { BlockProps } from './block_props.ts';
import {
  contentSpeedErrorKey,
  contentSpeedObstacle,
  delayTone,
  gradeOf,
  positionOf,
} from './content_speed_rules.ts';
import styles from './content_speed_screen.module.css';

/**
 * The keys also select the fields of `delayStats` and `delayMetrics` and begin the names in
 * `analysisStats`, so renaming one here breaks those lookups.
 */
const ORIGINS = {
  cinema: {
    title: 'contentSpeed.boxOffice',
    subtitle: 'contentSpeed.theaterMovies',
    glyph: 'filmPlaceholder',
  },
  streaming: {
    title: 'contentSpeed.streaming',
    subtitle: 'contentSpeed.vodPlatforms',
    glyph: 'whereToWatch',
  },
} as const;

interface CategoryProps {
  analysis: ContentSpeedInfo;
  origin: keyof typeof ORIGINS;
  /**
   * Passed separately from `analysis` because the figures for an origin may be absent there; here
   * they are known to exist.
   */
  delays: DelayDistribution;
}

/** A panel that says how many days after their release new films reach the playlist. */
export function ContentSpeedScreen({ monitor: { contentSpeed }, details }: BlockProps) {
  const { t } = useTranslation();
  const state = useNotifier(contentSpeed, (resource) => resource.state);
  const obstacle = contentSpeedObstacle(details);
  // The effect stands above the early returns because hooks must run in the same order on every
  // render. An obstacle that disappears later triggers the load, as it is a dependency.
  useEffect(() => {
    if (!obstacle) void contentSpeed.load();
  }, [contentSpeed, obstacle]);

  if (obstacle) return <NotAvailable obstacle={obstacle} />;
  if (state.kind === 'ready') return <Analysis analysis={state.value} />;
  // Null stands for any state other than ready or failed, and leads to the spinner.
  const reason = state.kind === 'failed' ? contentSpeedErrorKey(state.failure) : null;
  // A playlist without recent films is not an error, so it gets a grey hint instead of a red one.
  // The retry is offered in both cases.
  const hasNoFilms = reason === 'contentSpeed.noRecentMovies';
  return (
    <MonitoringCard className={styles.message}>
      {reason ? (
        <Notice
          icon={hasNoFilms ? 'information' : 'error'}
          tone={hasNoFilms ? TONES.grey : TONES.red}
          text={t(reason)}
        >
          <ActionButton
            variant="text"
            label={t('contentSpeed.retry')}
            onPress={() => void contentSpeed.refresh()}
          />
        </Notice>
      ) : (
        <Notice icon={<Spinner colour={TONES.indigo} />} text={t('contentSpeed.loading')} />
      )}
    </MonitoringCard>
  );
}

/**
 * Draws a dimmed card with the reason. When the kind of playlist is the reason, the card opens the
 * sheet on supported features; when release dates are missing, it is a plain stop for the remote.
 */
function NotAvailable({ obstacle }: { obstacle: NonNullable<ReturnType<typeof contentSpeedObstacle>> }) {
  const { t } = useTranslation();
  const screen = useScreen();
  // The translation key doubles as the reason code, so this text must match the one returned by
  // `contentSpeedObstacle`.
  const isKindToBlame = obstacle === 'featureSupport.notAvailableShort';
  const card = (
    <MonitoringCard isDimmed>
      <CardHeading glyph="contentSpeed" title={t('contentSpeed.contentSpeed')} subtitle={t(obstacle)}>
        {isKindToBlame && <AppIcon glyph="information" size={20} />}
      </CardHeading>
    </MonitoringCard>
  );
  // The sheet compares the kinds of playlists, and another kind would not help here.
  if (!isKindToBlame) return <RemoteStop>{card}</RemoteStop>;
  return <Tappable onTap={() => void showFeatureSupportSheet(screen)}>{card}</Tappable>;
}

/**
 * Shows the overall grade above the categories. The grade comes from the rating alone, so it
 * appears even if there are no delay figures.
 */
function Analysis({ analysis }: { analysis: ContentSpeedInfo }) {
  const { t } = useTranslation();
  const { letter, tone, description } = gradeOf(analysis.overallRating);
  return (
    <div className={styles.analysis}>
      <MonitoringCard variant="tinted" tone={tone} className={styles.grade}>
        <b>{letter}</b>
        <div>
          <h3>{t('contentSpeed.contentSpeed')}</h3>
          <p>{t(description)}</p>
        </div>
      </MonitoringCard>
      <div className={styles.categories}>
        {(['cinema', 'streaming'] as const).map((origin) => {
          // Without figures this is undefined, and React renders nothing for that origin.
          const delays = analysis.delayStats?.[origin];
          return (
            delays && <DelayCategoryCard key={origin} analysis={analysis} origin={origin} delays={delays} />
          );
        })}
      </div>
    </div>
  );
}

/**
 * Sums up one origin by its median delay, which sets both the tone of the card and the mark on the
 * gauge.
 */
function DelayCategoryCard(props: CategoryProps) {
  const { t } = useTranslation();
  const screen = useScreen();
  const { delays } = props;
  const { title, subtitle, glyph } = ORIGINS[props.origin];
  // A string, so adding it to a number below joins the two: 2 and a unit of `d` would give `2d`.
  const day = t('contentSpeed.day');
  // With a shortest delay of 2, a longest of 30 and a median of 9, this is 100 * 7 / 28 = 25
  // percent. If all delays are equal, it is 50.
  const position = positionOf(delays.median, delays);
  const openDetails = () => {
    lightHaptic();
    // The sheet gets the props as they are at the tap. It does not subscribe to the resource
    // itself.
    void showAdaptiveSheet(screen, <ContentSpeedDetailsSheet {...props} />, { maxWidth: 520 });
  };
  return (
    <MonitoringCard tone={delayTone(delays.median)} className={styles.category}>
      <CardHeading glyph={glyph} title={t(title)} subtitle={t(subtitle)}>
        <span className={styles.median}>
          <b>
            {delays.median}
            <small>{day}</small>
          </b>
          {t('contentSpeed.median')}
        </span>
      </CardHeading>
      <div className={styles.gauge}>
        <Bar percent={position} />
        <i style={{ insetInlineStart: `${position}%` }} />
        <p>
          <span>{delays.min + day}</span>
          <span>{delays.max + day}</span>
        </p>
      </div>
      <footer>
        <SeeAllButton label={t('contentSpeed.seeDetails')} onTap={openDetails} />
      </footer>
    </MonitoringCard>
  );
}

/**
 * Shows the spread of the delays, the rates if the backend sent any, and how many films the
 * figures rest on.
 */
function ContentSpeedDetailsSheet({ analysis, origin, delays }: CategoryProps) {
  const { t } = useTranslation();
  const { close } = useRoute();
  const metric = analysis.delayMetrics?.[origin];
  // The name is built from the origin, for example `cinemaMoviesAnalyzed`. A missing number is
  // shown as 0.
  const count = analysis.analysisStats?.[`${origin}MoviesAnalyzed`] ?? 0;
  return (
    <SheetPanel title={t(ORIGINS[origin].title)}>
      <Section title={t('contentSpeed.detailedStats')}>
        <MonitoringCard variant="outlined">
          <BoxPlot delays={delays} />
        </MonitoringCard>
      </Section>
      {metric && (
        <Section title={t('contentSpeed.breakdown')}>
          <MonitoringCard variant="outlined">
            <CardHeading glyph="trending" tone={TONES.green} title={t('contentSpeed.immediateRange')}>
              <b>{metric.immediateRate}</b>
            </CardHeading>
            <CardHeading glyph="speed" tone={TONES.indigo} title={t('contentSpeed.fastRange')}>
              <b>{metric.fastRate}</b>
            </CardHeading>
            <CardHeading glyph="time" tone={TONES.amber} title={t('contentSpeed.percentOfCases')}>
              <b>{metric.worstCase75}</b>
            </CardHeading>
          </MonitoringCard>
        </Section>
      )}
      <Section title={t('contentSpeed.analysis')}>
        <MonitoringCard variant="outlined">
          <CardHeading
            glyph="analysis"
            tone={TONES.indigo}
            title={t('contentSpeed.moviesAnalyzed', { count })}
          />
        </MonitoringCard>
      </Section>
      <ActionButton label={t('contentSpeed.close')} onPress={() => close()} />
    </SheetPanel>
  );
}

/**
 * Lists the five figures and draws the middle half of the delays as a box with a line at the
 * median. The drawing is left out when the shortest and longest delay are equal, as the box would
 * have no width.
 */
function BoxPlot({ delays }: { delays: DelayDistribution }) {
  const { t } = useTranslation();
  const labels = { min: 'Min', q1: 'Q1', median: t('contentSpeed.med'), q3: 'Q3', max: 'Max' };
  // Puts all marks on one scale. For delays from 2 to 30 with quartiles 9 and 23, the box starts
  // at 25% and is 75 - 25 = 50% wide.
  const at = (days: number) => positionOf(days, delays);
  return (
    <>
      <dl className={styles.quartiles}>
        {(['min', 'q1', 'median', 'q3', 'max'] as const).map((name) => (
          <div key={name}>
            <dt>{labels[name]}</dt>
            <dd>{delays[name] + t('contentSpeed.day')}</dd>
          </div>
        ))}
      </dl>
      {delays.max > delays.min && (
        <div className={styles.plot}>
          <i style={{ insetInlineStart: `${at(delays.q1)}%`, width: `${at(delays.q3) - at(delays.q1)}%` }} />
          <b style={{ insetInlineStart: `calc(${at(delays.median)}% - 1px)` }} />
        </div>
      )}
    </>
  );
}
