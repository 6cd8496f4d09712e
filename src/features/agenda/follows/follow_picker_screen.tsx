/*
 * Renders the picker as a search field above either search results or rows of tiles, with a side
 * panel for the focused tile on a television. The typed text goes to a `FollowPickerState`, whose
 * view comes back through a hook and is turned into tiles on each render. A tap on a followed tile
 * opens the confirm sheet. A tap on another tile follows it first and opens the sheet after a
 * short delay, and what the sheet returns is written back into the state.
 */
import { type ReactNode, use, useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { CatalogueSearchField } from '#features/posters';
import { IconButton } from '#kit/controls/icon_button.tsx';
import { useFocusNode } from '#kit/focus/focus_node.ts';
import { TvKeyHintBar } from '#kit/focus/tv_key_hints.tsx';
import { TvTextInput } from '#kit/input/tv_text_input.tsx';
import { useKit } from '#kit/kit_services.ts';
import { Spinner } from '#kit/motion/spinner.tsx';
import { RouteContext, useRoute } from '#kit/navigation/route_context.ts';
import { fadeRoute } from '#kit/navigation/routes.tsx';
import { EmptyState } from '#kit/panels/panels.tsx';
import { type ScreenContext, useScreen } from '#kit/screen_context.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import { useAgenda, useCrests } from '../agenda_services.ts';
import { sportIcon } from '../cards/sport_icon.ts';
import { sportLabelKey } from '../data/event_presentation.ts';
import type { FollowEntity } from '../data/records.ts';
import { showFollowConfirmSheet } from './follow_confirm_sheet.tsx';
import styles from './follow_picker.module.css';
import { FollowPickerState } from './follow_picker_state.ts';
import { FollowEntityTile, FollowResultRow } from './follow_picker_tiles.tsx';
import {
  buildPickSections,
  type FollowTileData,
  tileOfFollow,
  tileOfResult,
  tileOfSuggestion,
} from './follow_tiles.ts';
import { FollowFocusPanel } from './follow_views.tsx';

/** The check mark has time to appear before the sheet covers it. */
const SHEET_DELAY_MS = 320;

export async function openFollowPicker(screen: ScreenContext, initialQuery?: string) {
  await screen.navigator.push(<FollowPickerStep initialQuery={initialQuery} />, fadeRoute);
}

/** Lets the viewer choose teams, competitions and players. Every tap is saved at once. */
export function FollowPickerStep({ initialQuery = '' }: { initialQuery?: string | undefined }) {
  const { t } = useTranslation();
  const { isTvDevice } = useKit().device;
  const route = useRoute();
  const list = useFocusNode();
  // Trimmed only at the start. Later typing is kept as it is, and the state trims it for the
  // search.
  const [text, setText] = useState(initialQuery.trim());
  // Null until a tile first gets the focus. It then ends the autofocus for good and chooses the
  // tile that the side panel describes.
  const [focusedKey, setFocusedKey] = useState<string | null>(null);
  const { picker, view, toggleFollowFromPicker } = useFollowPicker(text);
  // Carries the current follows, so that a result, suggestion or pick finds its follow again after
  // each change of the view.
  const context = { t, crests: useCrests(), follows: view.follows };

  const results = view.results.map((result) => tileOfResult(context, result));
  // The order here is the order on screen: follows, suggestions, then one row per sport. Rows
  // without tiles are dropped. One competition may appear in several rows, which works because the
  // tile keys have a different prefix for each origin.
  const sections: { key: string; title: ReactNode; tiles: readonly FollowTileData[] }[] = [
    {
      key: 'follows',
      title: t('discovery.follow.youFollow', { count: view.follows.length }),
      tiles: view.follows.map((follow) => tileOfFollow(context, follow)),
    },
    {
      key: 'suggestions',
      title: (
        <>
          {t('discovery.follow.forYou')}{' '}
          <span className={styles.remark}>· {t('discovery.follow.forYouSub')}</span>
        </>
      ),
      tiles: view.suggestions.map((suggestion) => tileOfSuggestion(context, suggestion)),
    },
    ...buildPickSections(context).map(({ sport, tiles }) => ({
      key: `sport:${sport}`,
      title: (
        <>
          {isTvDevice && <AppIcon glyph={sportIcon(sport)} size="1.3em" />}
          {t(sportLabelKey(sport))}
        </>
      ),
      tiles,
    })),
  ].filter(({ tiles }) => tiles.length > 0);
  // The tiles in reading order for the current mode. The first takes the initial focus, and the
  // panel falls back to it when the focused key is no longer shown, for instance after a
  // suggestion has become a follow.
  const shownTiles = view.query ? results : sections.flatMap(({ tiles }) => tiles);
  // Shared by result rows and tiles, so both report taps and focus in the same way. A tile is busy
  // only while its own key is pending.
  const propsOf = (tile: FollowTileData) => ({
    tile,
    busy: view.pendingKey === tile.key,
    onTap: () => void toggleFollowFromPicker(tile),
    onFocus: () => setFocusedKey(tile.key),
  });

  const spinner = (
    <div className={styles.waiting}>
      <Spinner size={28} />
    </div>
  );
  // The order of the checks decides what wins: the state of the lists comes first, then the
  // search, and the rows are shown only when no query is active.
  function body() {
    if (view.status === 'loading') return spinner;
    if (view.status === 'unavailable')
      return <EmptyState glyph="agenda" text={t('discovery.follow.unavailable')} />;
    const failure = (retry: () => void) => (
      <EmptyState
        glyph="loadFailed"
        text={t('discovery.common.error')}
        actions={[{ label: t('discovery.common.retry'), onPress: retry }]}
      />
    );
    // Without the follows, a pick could not tell whether a tap follows or unfollows. Search results say it themselves.
    if (view.status === 'failed' && view.follows.length === 0 && !view.query)
      return failure(() => void picker.load());
    // Comes before the spinner on purpose: results of the previous query stay visible while the
    // next one runs. Going from "mer" to "meri" therefore does not flash a spinner unless "mer"
    // had found nothing.
    if (view.query && results.length > 0)
      return results.map((tile) => <FollowResultRow key={tile.key} {...propsOf(tile)} />);
    if (view.query && view.isSearching) return spinner;
    // Reached with empty results, because a failed search clears them. It has to precede the "no
    // results" text, which would otherwise be shown for a failure.
    if (view.query && view.hasSearchFailed) return failure(() => picker.searchAgain());
    if (view.query)
      return (
        <EmptyState glyph="nothingFound" text={t('discovery.follow.noResults', { query: view.query })} />
      );
    // Also reached when loading failed but earlier follows are still held, so a failed reload does
    // not take the rows away.
    return sections.map(({ key, title, tiles }) => (
      <section key={key}>
        <h2>{title}</h2>
        <div className={styles.row}>
          {tiles.map((tile) => (
            <FollowEntityTile
              key={tile.key}
              {...propsOf(tile)}
              // Only at the start: the first follow appears above the row in which the viewer picked it.
              autofocus={!focusedKey && tile === shownTiles[0]}
            />
          ))}
        </div>
      </section>
    ));
  }

  const hint = t('discovery.follow.searchHint');
  // On a television, leaving the text field moves the focus to the list node, which is why `list`
  // is attached to the element around the body. The back button is drawn on other devices only.
  return (
    <div className={styles.picker} data-tv={isTvDevice || undefined}>
      <header>
        {!isTvDevice && <IconButton glyph="back" label={t('common.back')} onPress={() => route.close()} />}
        <h1>{t('discovery.follow.title')}</h1>
        <p>{t(isTvDevice ? 'discovery.follow.tvSubtitle' : 'discovery.follow.subtitle')}</p>
        <div className={styles.field}>
          {isTvDevice ? (
            <TvTextInput
              mode="search"
              value={text}
              onChange={setText}
              onLeave={() => list.requestFocus()}
              hint={hint}
              height={52}
              fontSize={18}
            />
          ) : (
            <CatalogueSearchField value={text} onChange={setText} hint={hint} />
          )}
        </div>
      </header>
      <div className={styles.list} ref={list.attach}>
        {body()}
      </div>
      {isTvDevice && (
        <div className={styles.side}>
          <FollowFocusPanel tile={shownTiles.find(({ key }) => key === focusedKey) ?? shownTiles[0]} />
          <TvKeyHintBar hints={[{ keyLabel: 'OK', actionText: t('discovery.follow.tvHintFollow') }]} />
        </div>
      )}
    </div>
  );
}

/**
 * Ties a picker state to the life of the component and adds the tap logic, which needs the
 * navigator and the sheet.
 */
function useFollowPicker(text: string) {
  const { discovery, followEditor } = useAgenda();
  const screen = useScreen();
  // Needed after the delay below to tell whether this picker is still the current route. Without a
  // route the follow is saved but no sheet opens.
  const route = use(RouteContext);
  // The initialiser runs once per mount, so the lists and the running search survive re-renders.
  const [picker] = useState(() => new FollowPickerState(discovery, followEditor));
  // The cleanup leaves the picker usable, so an effect that React runs, cleans up and runs again
  // simply loads again.
  useEffect(() => {
    void picker.load();
    return () => picker.stop();
  }, [picker]);
  // Must stay after the effect that loads: if both are run again, `stop` has reset the query by
  // then, and the same text is searched anew instead of being skipped as unchanged.
  useEffect(() => picker.search(text), [picker, text]);

  // Waits for the sheet to finish. Its result is the changed follow, or null when the viewer
  // unfollowed, and `applyChange` takes both.
  const confirm = async (follow: FollowEntity) =>
    picker.applyChange(follow, await showFollowConfirmSheet(screen, follow));

  // Never unfollows by itself; for something already followed, that choice is left to the sheet.
  async function toggleFollowFromPicker(tile: FollowTileData) {
    const { follow, request } = tile;
    if (follow) return confirm(follow);
    // What is followed can only be changed once the follows are known.
    if (request?.followed || picker.view.pendingKey !== null) return;
    // `added` is null when the tile has nothing to send or the follow failed. In both cases no
    // sheet opens.
    const added = request && (await picker.follow(tile, request));
    if (!added) return;
    // The new follow is already in the view at this point, so the tile shows its check mark during
    // the wait.
    await new Promise((resolve) => setTimeout(resolve, SHEET_DELAY_MS));
    // The viewer may have left, or opened a sheet themselves, in the meantime.
    if (route && screen.navigator.isCurrent(route)) await confirm(added);
  }
  return { picker, view: useNotifier(picker, (state) => state.view), toggleFollowFromPicker };
}
