import { useTranslation } from 'react-i18next';
import {
  type AgendaHighlight,
  ChannelLogoBox,
  channelStatusText,
  EventCrest,
  kickoffText,
  LiveBadge,
  LiveProgressBar,
  liveMinute,
  localizedText,
  type MatchedEvent,
  matchTitle,
  type SportsEvent,
  scoreText,
  showChannelChooser,
  useMatchedEvent,
} from '#features/agenda';
import { JoinedFacts } from '#features/live';
import { type HeroItem, useShownTitle } from '#features/metadata';
import { useDiscoveryLayout } from '#features/posters';
import { PitchPainter } from '#kit/painters/painters.tsx';
import { PressableSurface } from '#kit/pressable/pressable_surface.tsx';
import { useScreen } from '#kit/screen_context.ts';
import { AppIcon, type Glyph } from '#kit/theme/app_icon.tsx';
import { formatLine } from '#kit/theme/formats.ts';
import { PulsingLiveDot } from '../rails/live_indicators.tsx';
import { competitionName, groupEventChannels, teamColours } from './event_rules.ts';
import styles from './home_live_hero.module.css';
import { useCardPlays } from './use_card_plays.ts';

const CREST_SIZES = { phone: 88, desktop: 96, tv: 116 };
const MOST_DOTS = 5;
const NO_TITLE = { kind: 'movie', tmdbId: null, title: '' } as const;

/** A sports event in place of the rotating titles. `heroes` are those that return after it. */
export function HomeLiveHero({
  highlight,
  heroes,
}: {
  highlight: AgendaHighlight;
  heroes: readonly HeroItem[];
}) {
  const { t, i18n } = useTranslation();
  const layout = useDiscoveryLayout();
  const event = useMatchedEvent(highlight.event);
  const [first] = heroes;
  const { name } = useShownTitle(first ?? NO_TITLE);
  const theme = first?.themeLabel || name;
  const isLive = event.status === 'live';
  const { reason } = highlight;
  const reasonKey = reason === 'followed' ? 'heroFollowed' : reason === 'final' ? 'heroFinal' : 'heroMajor';
  const competition = [
    competitionName(t, i18n.language, event),
    localizedText(event, i18n.language, 'detail'),
  ];
  return (
    <section
      aria-label={matchTitle(event)}
      className={styles.panel}
      data-size={layout}
      style={teamColours(event)}
    >
      <div className={styles.ground}>
        <div>
          <PitchPainter
            stripeWidth={layout === 'phone' ? 28 : 64}
            circleRadius={layout === 'phone' ? 36 : 70}
          />
        </div>
      </div>
      <div className={styles.content}>
        <p className={styles.chip}>
          {isLive ? (
            <>
              <PulsingLiveDot />
              <b>{t('discovery.live.badgeLive')}</b>
            </>
          ) : (
            <LiveBadge event={event} />
          )}
          <bdi>{formatLine(competition)}</bdi>
        </p>
        <MatchBlock event={event} crestSize={CREST_SIZES[layout]} />
        {isLive && event.progress !== null && (
          <div className={styles.progress}>
            <LiveProgressBar progress={Math.min(1, Math.max(0, event.progress))} height={4} />
          </div>
        )}
        <WatchActions event={event} isPhone={layout === 'phone'} />
        <footer>
          <p>
            {t(`discovery.live.${reasonKey}`)}
            {' · '}
            {theme ? t('discovery.explorer.heroBackTheme', { theme }) : t('discovery.live.heroBack')}
          </p>
          <span className={styles.dots} aria-hidden>
            <i />
            {heroes.slice(0, MOST_DOTS).map(({ id }) => (
              <i key={id} />
            ))}
          </span>
          {layout === 'phone' && theme && <small>{t('discovery.explorer.heroThen', { theme })}</small>}
        </footer>
      </div>
    </section>
  );
}

function MatchBlock({ event, crestSize }: { event: SportsEvent; crestSize: number }) {
  const { t } = useTranslation();
  if (!event.home || !event.away) return <h2 className={styles.label}>{event.title}</h2>;
  const isLive = event.status === 'live';
  const score = scoreText(event);
  const minute = isLive ? liveMinute(event) : null;
  const team = (side: 'home' | 'away') => (
    <div className={styles.team}>
      <EventCrest event={event} side={side} size={crestSize} />
      <strong dir="auto">{event[side]}</strong>
    </div>
  );
  return (
    <div className={styles.match}>
      {team('home')}
      <p className={styles.centre} data-score={score && ''}>
        {score ?? (isLive ? t('discovery.live.badgeLive') : kickoffText(event))}
        {minute !== null && <small dir="ltr">{`${minute}'`}</small>}
      </p>
      {team('away')}
    </div>
  );
}

function WatchActions({ event, isPhone }: { event: MatchedEvent; isPhone: boolean }) {
  const { t } = useTranslation();
  const screen = useScreen();
  const play = useCardPlays().playerFor('live_hero', 0, event);
  const { primary, sameChannel, versions, others } = groupEventChannels(event);
  const choose = (options: typeof others) => () => void showChannelChooser(screen, options, play);
  if (!primary)
    return others.length > 0 ? (
      <div className={styles.actions} data-focus-row>
        <HeroButton label={t('discovery.live.choose')} icon="liveTv" onTap={choose(others)} isPrimary />
      </div>
    ) : (
      event.watch.kind !== 'unannounced' && <p className={styles.line}>{channelStatusText(t, event)}</p>
    );

  const probable = event.watch.isGuess ? t('discovery.live.probableTag') : null;
  const qualities = versions.flatMap(({ quality }) => quality ?? []);
  return (
    <>
      <div className={styles.actions} data-focus-row>
        <HeroButton
          label={t('discovery.live.watchOn', { channel: primary.name })}
          icon="play"
          badge={probable ?? (isPhone ? null : primary.quality)}
          onTap={() => play(primary)}
          isPrimary
        />
        {!isPhone && others.length + qualities.length > 0 && (
          <HeroButton
            label={t('discovery.explorer.otherChannels')}
            trailing={formatLine(qualities.slice(0, 2))}
            onTap={choose([...versions, ...others])}
          />
        )}
      </div>
      {isPhone && (
        <p className={styles.line}>
          <ChannelLogoBox streamId={primary.streamId} width={24} height={16} />
          <JoinedFacts facts={[primary.name, probable]} />
          {sameChannel.map(
            (option) =>
              option.quality && (
                <button
                  key={option.streamId}
                  type="button"
                  className={styles.quality}
                  aria-current={option === primary}
                  onClick={() => play(option)}
                >
                  {option.quality}
                </button>
              ),
          )}
          {others.length > 0 && (
            <button type="button" className={styles.others} onClick={choose(others)}>
              {t('discovery.explorer.otherChannels')}
              <AppIcon glyph="chevronRight" size={16} />
            </button>
          )}
        </p>
      )}
    </>
  );
}

interface HeroButtonProps {
  label: string;
  onTap: () => void;
  icon?: Glyph;
  badge?: string | null;
  trailing?: string;
  isPrimary?: boolean;
}

const HeroButton = ({ label, onTap, icon, badge, trailing, isPrimary = false }: HeroButtonProps) => (
  <PressableSurface shape="button" cornerRadius={12} autofocus={isPrimary} onTap={onTap}>
    {(focused) => (
      <span
        className={styles.button}
        data-filled={isPrimary || focused || undefined}
        data-focused={focused || undefined}
      >
        {icon && <AppIcon glyph={icon} size="1.35em" />}
        <span>{label}</span>
        {badge && <b>{badge}</b>}
        {trailing && <small>{trailing}</small>}
      </span>
    )}
  </PressableSurface>
);
