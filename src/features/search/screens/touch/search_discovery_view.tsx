import type { TFunction } from 'i18next';
import { useTranslation } from 'react-i18next';
import { formatClock } from '#core/days.ts';
import type { KnownTitle } from '#core/titles.ts';
import { type CalendarEvent, isLiveNow, isRelease, type SportsEvent, useAgenda } from '#features/agenda';
import { useShownTitle } from '#features/metadata';
import { TitlePicture } from '#kit/images/title_picture.tsx';
import { PressableChip } from '#kit/pressable/pressable_chip.tsx';
import { PressableSurface } from '#kit/pressable/pressable_surface.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import { useOffer } from '#kit/use_offer.ts';
import { isWishSentence } from '#text/search_text.ts';
import { useSearch } from '../../search_services.ts';
import { LiveAnswerPanel } from '../live/live_answer_panel.tsx';
import { LiveTonightSection } from '../live/live_tonight_section.tsx';
import { useOwnChannels, useRecentQueries } from '../search_hooks.ts';
import { usePopularHeading, usePopularTitles } from '../use_popular_titles.ts';
import { ChannelRows } from './hit_sections.tsx';
import styles from './search_discovery.module.css';
import { SearchSection, Strip } from './search_section.tsx';

type OnText = (text: string) => void;

const EXAMPLES = ([1, 2, 3, 4] as const).map((number) => `discovery.search.example${number}` as const);

/** What the sheet offers while nothing is typed. */
export function SearchDiscoveryView({
  events,
  onQuery,
  onExample,
}: {
  /** Null while they are loading. What comes below them waits, so that it does not move under a finger. */
  events: readonly SportsEvent[] | null;
  onQuery: OnText;
  onExample: OnText;
}) {
  const { isTvDevice } = useSearch().device;
  const hasTitles = useOffer('titles');
  return (
    <>
      <RecentSearchChips onQuery={onQuery} />
      {events && isTvDevice && (
        <>
          <LiveAnswerPanel answer={{ intent: 'empty', events, next: [], channels: [] }} query="" />
          {hasTitles && <WishExamplesSection onExample={onExample} />}
        </>
      )}
      {events && !isTvDevice && (
        <>
          <LiveTonightSection events={events} />
          {hasTitles && <WishExamplesCard onExample={onExample} />}
          {events.length === 0 && <TodayEventsStrip />}
          <PopularTitles />
        </>
      )}
      {events && !hasTitles && <OwnChannels />}
    </>
  );
}

function RecentSearchChips({ onQuery }: { onQuery: OnText }) {
  const { t } = useTranslation();
  const { searchHistory } = useSearch();
  const queries = useRecentQueries();
  if (queries.length === 0) return null;
  const clear = { label: t('common.clear'), onTap: () => void searchHistory.clearSearchHistory() };
  return (
    <SearchSection title={t('search.recent')} action={clear}>
      <div className={styles.chips}>
        {queries.map((query) => (
          <PressableChip
            key={query}
            label={query}
            icon={isWishSentence(query) ? 'sparkle' : 'history'}
            onTap={() => onQuery(query)}
          />
        ))}
      </div>
    </SearchSection>
  );
}

function WishExamplesCard({ onExample }: { onExample: OnText }) {
  const { t } = useTranslation();
  return (
    <section className={styles.frame} aria-label={t('discovery.search.wishTitle')}>
      <div className={styles.card}>
        <header>
          <span className={styles.mark}>
            <AppIcon glyph="sparkle" size={20} />
          </span>
          <div>
            <h2>{t('discovery.search.wishTitle')}</h2>
            <p className={styles.sub}>{t('discovery.search.wishSub')}</p>
          </div>
          <span className={styles.badge}>{t('discovery.search.aiBadge')}</span>
        </header>
        {EXAMPLES.map((key) => (
          <WishExampleRow key={key} text={t(key)} onTap={() => onExample(t(key))} />
        ))}
      </div>
    </section>
  );
}

const WishExampleRow = ({ text, onTap }: { text: string; onTap: () => void }) => (
  <PressableSurface cornerRadius={12} onTap={onTap}>
    {() => (
      <div className={styles.example}>
        <span>{text}</span>
        <AppIcon glyph="chevronRight" size={18} colour="var(--muted-text-colour)" />
      </div>
    )}
  </PressableSurface>
);

function WishExamplesSection({ onExample }: { onExample: OnText }) {
  const { t } = useTranslation();
  return (
    <SearchSection
      title={t('discovery.search.wishTitle')}
      leading={<AppIcon glyph="sparkle" size="1.2em" colour="var(--accent-colour)" />}
    >
      <p className={styles.sub}>{t('discovery.search.wishSub')}</p>
      <div className={styles.chips}>
        {EXAMPLES.map((key) => (
          <PressableChip key={key} label={t(key)} onTap={() => onExample(t(key))} />
        ))}
      </div>
    </SearchSection>
  );
}

function OwnChannels() {
  const { t } = useTranslation();
  const { channels, play } = useOwnChannels();
  if (channels.length === 0) return null;
  return (
    <SearchSection title={t('navigation.liveTv')}>
      <ChannelRows items={channels} onTap={play} />
    </SearchSection>
  );
}

function PopularTitles() {
  const heading = usePopularHeading();
  const titles = usePopularTitles();
  const { titleLinks } = useSearch();
  if (titles.length === 0) return null;
  return (
    <SearchSection title={heading.title} note={heading.subtitle}>
      <Strip>
        {titles.map(({ title, link }) => (
          <PopularTile
            key={`${title.kind} ${title.tmdbId} ${title.title}`}
            title={title}
            onTap={() => void titleLinks.open('title', link)}
          />
        ))}
      </Strip>
    </SearchSection>
  );
}

const POSTER = { width: 112, height: 168 };

function PopularTile({ title, onTap }: { title: KnownTitle; onTap: () => void }) {
  const shown = useShownTitle(title);
  return (
    <PressableSurface shape="poster" cornerRadius={10} label={shown.label} onTap={onTap}>
      {() => <TitlePicture title={shown} frame="upright" {...POSTER} className={styles.poster} />}
    </PressableSurface>
  );
}

function TodayEventsStrip() {
  const { t } = useTranslation();
  const { calendar } = useAgenda();
  const today = useNotifier(calendar, (c) => c.todayEvents);
  const anyLive = useNotifier(calendar, (c) => c.events.some((event) => isLiveNow(event)));
  if (today.length === 0) return null;
  return (
    <SearchSection
      title={t('search.todaysEvents')}
      leading={
        <AppIcon
          glyph={anyLive ? 'competition' : 'calendar'}
          size={18}
          colour={anyLive ? 'var(--warning-colour)' : 'var(--secondary-text-colour)'}
        />
      }
      note={anyLive && <span className={styles.live}>{t('common.live')}</span>}
    >
      <Strip>
        {today.map((event) => (
          <div key={event.id} className={styles.today} data-live={isLiveNow(event) || undefined}>
            <b>{event.title}</b>
            <small>{noteOf(t, event)}</small>
          </div>
        ))}
      </Strip>
    </SearchSection>
  );
}

function noteOf(t: TFunction, event: CalendarEvent) {
  if (isLiveNow(event)) return t('discovery.live.nowLive');
  // A release has a day, but no hour.
  if (!isRelease(event)) return formatClock(event.eventDate);
  const { seasonNumber: season, episodeNumber: episode } = event.metadata;
  return season && episode
    ? t('discovery.agenda.episodeCode', { season, episode })
    : t(`discovery.agenda.legend${event.eventType === 'seriesEpisode' ? 'Episode' : 'Movie'}`);
}
