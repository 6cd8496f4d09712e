import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { type FavoriteKind, FavoriteSearch } from '#features/library';
import type { RecommendationItem } from '#features/metadata';
import { CatalogSearchField } from '#features/posters';
import { ActionButton } from '#kit/controls/action_button.tsx';
import { mediumHaptic, selectionHaptic } from '#kit/motion/haptics.ts';
import { Spinner } from '#kit/motion/spinner.tsx';
import { EmptyState, LoadFailedPanel } from '#kit/panels/panels.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import { comparableWords, hasWords } from '#text/plain_letters.ts';
import { FEWEST_PICKS, MOST_PICKS, type TastePicks } from '../../providers/taste_picks.ts';
import { PickTile } from '../pick_tile.tsx';
import { useSelection } from '../use_selection.ts';
import styles from './favorite_picker_step.module.css';

const VARIANTS = {
  movie: {
    glyph: 'filmOn',
    title: 'postRegistration.whichMovies',
    counter: 'postRegistration.selectedCount',
    hint: 'postRegistration.searchMovie',
    loading: 'postRegistration.loadingPopularMovies',
    nothing: 'postRegistration.noMovieFound',
  },
  series: {
    glyph: 'seriesOn',
    title: 'postRegistration.andSeries',
    counter: 'postRegistration.selectedFemCount',
    hint: 'postRegistration.searchSeries',
    loading: 'postRegistration.loadingPopularSeries',
    nothing: 'postRegistration.noSeriesFound',
  },
  actor: {
    glyph: 'star',
    title: 'postRegistration.favoriteActors',
    counter: 'postRegistration.selectedCount',
    hint: 'postRegistration.searchActor',
    loading: 'postRegistration.loadingPopularActors',
    nothing: 'postRegistration.noActorFound',
  },
} as const;
/** Shorter texts only filter the titles that are already there. */
const SHORTEST_TITLE_QUERY = 3;

/** Lets the viewer pick favourite films, series or actors. The wizard moves on while the picks are being saved. */
export function FavoritePickerStep({
  kind,
  picks,
  onLeave,
}: {
  kind: FavoriteKind;
  picks: TastePicks;
  onLeave: (action: 'next' | 'skip') => void;
}) {
  const { t } = useTranslation();
  const variant = VARIANTS[kind];
  const [text, setText] = useState('');
  const { status, items, retry } = usePickerItems(picks, kind, text.trim());
  const { picked, isPicked, toggle } = useSelection(
    (item: RecommendationItem) => item.tmdbId,
    MOST_PICKS,
    picks.pickedOf(kind),
  );
  const missing = FEWEST_PICKS[kind] - picked.length;

  function saveAndContinue() {
    mediumHaptic();
    picks.save(kind, picked);
    onLeave('next');
  }

  function content() {
    if (status === 'loading')
      return (
        <div className={styles.waiting} role="status">
          <Spinner size={32} colour="var(--tint)" />
          {!text.trim() && t(variant.loading)}
        </div>
      );
    if (status === 'failed') return <LoadFailedPanel onRetry={retry} />;
    if (items.length === 0) return <EmptyState glyph="nothingFound" text={t(variant.nothing)} />;
    return (
      <ul className={styles.grid}>
        {items.map((item, index) => (
          <li key={`${item.id}:${index}`}>
            <button
              type="button"
              aria-pressed={isPicked(item)}
              onClick={() => {
                selectionHaptic();
                toggle(item);
              }}
            >
              <PickTile item={item} isPicked={isPicked(item)} />
            </button>
          </li>
        ))}
      </ul>
    );
  }

  return (
    <div className={styles.step} data-kind={kind}>
      <header data-yields-to-keyboard>
        <span className={styles.icon}>
          <AppIcon glyph={variant.glyph} size={24} />
        </span>
        <h1>{t(variant.title)}</h1>
        <p>{t('postRegistration.selectMinMax', { min: FEWEST_PICKS[kind], max: MOST_PICKS })}</p>
        <output data-reached={missing <= 0 || undefined}>
          <AppIcon glyph={missing > 0 ? 'tooFewChosen' : 'checkCircle'} size={16} />
          {t(variant.counter, { count: picked.length })}
        </output>
      </header>
      <search>
        <CatalogSearchField value={text} onChange={setText} hint={t(variant.hint)} />
      </search>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: it only keeps the search field focused */}
      {/* biome-ignore lint/a11y/useKeyWithClickEvents: the same */}
      <div className={styles.content} onMouseDown={(event) => event.preventDefault()} onClick={closeKeyboard}>
        {content()}
      </div>
      <footer data-yields-to-keyboard>
        <ActionButton variant="text" label={t('postRegistration.skip')} onPress={() => onLeave('skip')} />
        <ActionButton
          variant="primary"
          label={
            missing > 0
              ? t('postRegistration.moreNeeded', { count: missing })
              : t('postRegistration.continue_')
          }
          onPress={missing > 0 ? undefined : saveAndContinue}
        />
      </footer>
    </div>
  );
}

/** The headers come back when the field loses the focus. That waits for the click, or the tile would move away under it. */
function closeKeyboard() {
  if (document.activeElement instanceof HTMLInputElement) document.activeElement.blur();
}

/** The curated candidates, or what matches the query. */
function usePickerItems(picks: TastePicks, kind: FavoriteKind, query: string) {
  const candidates = picks.candidates[kind];
  const [search] = useState(() => new FavoriteSearch(picks.target.service));
  const isRemote = query.length >= (kind === 'actor' ? 1 : SHORTEST_TITLE_QUERY);
  useEffect(() => {
    if (isRemote) void search.searchVodFavorites(query, kind);
    return () => search.clearSearchResults();
  }, [search, isRemote, query, kind]);
  const found = useNotifier(search, (s) => s.state);
  const curated = useNotifier(candidates, (c) => c.state);

  if (isRemote)
    return {
      status: found.status === 'idle' || found.status === 'searching' ? 'loading' : found.status,
      items: found.searchResults,
      retry: () => void search.searchVodFavorites(query, kind),
    } as const;
  const loaded = candidates.value ?? [];
  const isLoading = curated.kind === 'idle' || candidates.isLoading;
  return {
    status: isLoading ? 'loading' : loaded.length > 0 ? 'done' : 'failed',
    items: loaded.filter(({ title }) => hasWords(comparableWords(title), comparableWords(query))),
    retry: () => void candidates.refresh(),
  } as const;
}
