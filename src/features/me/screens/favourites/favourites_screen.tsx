import { useEffect, useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { type FavouriteKind, FavouriteSearch } from '#features/library';
import { IconButton } from '#kit/controls/icon_button.tsx';
import { lightHaptic, selectionHaptic } from '#kit/motion/haptics.ts';
import { useRoute } from '#kit/navigation/route_context.ts';
import { SheetSurface } from '#kit/overlays/sheet_panel.tsx';
import { showAdaptiveSheet, useIsInsideAppSheet } from '#kit/overlays/show_adaptive_sheet.tsx';
import type { ScreenContext } from '#kit/screen_context.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import { useOffer } from '#kit/use_offer.ts';
import { useMe } from '../../me_services.ts';
import { MediaSearchResults, MediaTab, TeamSearchResults, TeamsTab } from './favourites_pages.tsx';
import styles from './favourites_screen.module.css';
import { NoResults, SectionFailure, SectionSpinner } from './sections.tsx';
import { useFavouriteActions } from './use_favourite_actions.ts';

const TABS = [
  { kind: 'team', label: 'favorites.teams', glyph: 'football' },
  { kind: 'movie', label: 'favorites.movies', glyph: 'film' },
  { kind: 'series', label: 'favorites.series', glyph: 'series' },
  { kind: 'actor', label: 'favorites.stars', glyph: 'star' },
] as const;
type Tab = FavouriteKind | 'team';

function useFavouriteTabs() {
  const [hasMatches, hasFilmData] = [useOffer('matches'), useOffer('filmData')];
  return useMemo(
    () => TABS.filter(({ kind }) => (kind === 'team' ? hasMatches : hasFilmData)),
    [hasMatches, hasFilmData],
  );
}

const SHORTEST_QUERY = 2;
const DEBOUNCE_MS = 500;

export const showFavouritesScreen = (screen: ScreenContext, initialTab: Tab = 'team') =>
  showAdaptiveSheet(screen, <FavouritesScreen initialTab={initialTab} />, { maxWidth: 820 });

/** Manages the favourite teams, films, series and stars, and finds more. */
function FavouritesScreen({ initialTab }: { initialTab: Tab }) {
  const { t } = useTranslation();
  const { favourites, favouriteSuggestions } = useMe();
  const { close } = useRoute();
  const isWide = useIsInsideAppSheet();
  const actions = useFavouriteActions();
  const tabs = useFavouriteTabs();
  const [tab, setTab] = useState((tabs.find(({ kind }) => kind === initialTab) ?? tabs[0])?.kind ?? 'team');
  const [text, setText] = useState('');
  const query = text.trim().length >= SHORTEST_QUERY ? text.trim() : null;
  const { state, retry } = useSearch(tab, query);

  useEffect(() => {
    void favourites.loadAllFavourites();
    for (const { kind } of tabs) void favouriteSuggestions.loadTrending(kind);
  }, [favourites, favouriteSuggestions, tabs]);
  useEffect(() => {
    if (query === null) void favouriteSuggestions.loadTrending(tab);
  }, [favouriteSuggestions, tab, query]);

  function page() {
    if (query === null)
      return tab === 'team' ? <TeamsTab actions={actions} /> : <MediaTab kind={tab} actions={actions} />;
    if (state.status === 'failed') return <SectionFailure onRetry={retry} />;
    if (state.status !== 'done') return <SectionSpinner />;
    if (tab === 'team')
      return state.teamSearchResults.length > 0 ? (
        <TeamSearchResults teams={state.teamSearchResults} actions={actions} />
      ) : (
        <NoResults />
      );
    const items = state.searchResults.filter(({ kind }) => kind === tab);
    return items.length > 0 ? <MediaSearchResults items={items} actions={actions} /> : <NoResults />;
  }

  return (
    <SheetSurface
      label={t('favorites.addFavorite')}
      className={`${styles.screen} ${isWide ? styles.wide : ''}`}
    >
      <header className={styles.header}>
        <span className={styles.badge}>
          <AppIcon glyph="favouriteOn" size={isWide ? 20 : 24} />
        </span>
        <div>
          <h2>{t('favorites.addFavorite')}</h2>
          <p>{t('favorites.searchFavoriteContent')}</p>
        </div>
        <IconButton glyph="close" label={t('common.close')} onPress={() => close()} />
      </header>
      <div className={styles.layout}>
        <SearchField text={text} onChange={setText} hasKeyHint={isWide} />
        {tabs.length > 1 && (
          <div className={styles.tabs} role="tablist">
            {tabs.map(({ kind, label, glyph }) => (
              <button
                key={kind}
                type="button"
                role="tab"
                aria-selected={kind === tab}
                onClick={() => {
                  selectionHaptic();
                  setTab(kind);
                }}
              >
                {isWide && <AppIcon glyph={glyph} size={18} />}
                {t(label)}
              </button>
            ))}
          </div>
        )}
        <div key={`${tab} ${query === null}`} className={styles.page} role="tabpanel">
          {page()}
        </div>
      </div>
    </SheetSurface>
  );
}

/** Searches once the typing has paused. Results for an earlier text or tab are dropped at once. */
function useSearch(tab: Tab, query: string | null) {
  const { favouritesService } = useMe();
  const [search] = useState(() => new FavouriteSearch(favouritesService));
  const [attempt, setAttempt] = useState(0);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another attempt repeats the same search
  useEffect(() => {
    if (query === null) return;
    const timer = setTimeout(
      () => void (tab === 'team' ? search.searchTeams(query) : search.searchVodFavourites(query, tab)),
      DEBOUNCE_MS,
    );
    return () => {
      clearTimeout(timer);
      search.clearSearchResults();
    };
  }, [search, tab, query, attempt]);
  return { state: useNotifier(search, (s) => s.state), retry: () => setAttempt(attempt + 1) };
}

function SearchField({
  text,
  onChange,
  hasKeyHint,
}: {
  text: string;
  onChange: (text: string) => void;
  hasKeyHint: boolean;
}) {
  const { t } = useTranslation();
  const clearSearch = () => {
    lightHaptic();
    onChange('');
  };
  return (
    <div className={styles.search}>
      <AppIcon glyph="search" size={22} />
      <input
        value={text}
        enterKeyHint="search"
        aria-label={t('favorites.searchPlaceholder')}
        placeholder={t('favorites.searchPlaceholder')}
        onChange={(event) => onChange(event.target.value)}
      />
      {text !== '' && (
        <button
          type="button"
          className={styles.clear}
          aria-label={t('favorites.clearSearch')}
          onClick={clearSearch}
        >
          <AppIcon glyph="close" size={16} />
        </button>
      )}
      {hasKeyHint && <kbd>{t('common.esc')}</kbd>}
    </div>
  );
}
