/*
 * Shows a television page of follow cards grouped by sport, where OK follows or unfollows and a
 * long press on a followed card closes the page with that follow as its result. The sections are
 * built anew in each render from the store's follows and the suggestions. The focused card's key
 * and place are kept in state, so that the hints, the aside and the focus can pass to a neighbour
 * when that card disappears. Until the follows are ready and the suggestions have arrived, a
 * spinner or an error with a retry takes the place of the cards.
 */
import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { TvKeyHandler } from '#kit/focus/focus_area.tsx';
import { directionOf } from '#kit/focus/remote_keys.ts';
import { TvFocusList, TvFocusScope } from '#kit/focus/tv_focus_list.tsx';
import { TvFocusable } from '#kit/focus/tv_focusable.tsx';
import { TvHintedPage } from '#kit/focus/tv_key_hints.tsx';
import { tvScaled } from '#kit/layout/tv_scale.ts';
import { Spinner } from '#kit/motion/spinner.tsx';
import { useRoute } from '#kit/navigation/route_context.ts';
import { fadeRoute } from '#kit/navigation/routes.tsx';
import { EmptyState } from '#kit/panels/panels.tsx';
import { type ScreenContext, useScreen } from '#kit/screen_context.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import { useAgenda, useCrests } from '../../agenda_services.ts';
import { TvRailReplica } from '../../cards/tv/tv_blocks.tsx';
import { useActionHints } from '../../cards/tv/tv_hints.tsx';
import shared from '../../cards/tv/tv_sports.module.css';
import { sportLabelKey } from '../../data/event_presentation.ts';
import type { FollowEntity } from '../../data/records.ts';
import { openFollowPicker } from '../follow_picker_screen.tsx';
import { buildFollowSections, type FollowTileData } from '../follow_tiles.ts';
import { useFollowSuggestions } from '../use_follow_suggestions.ts';
import styles from './tv_follow.module.css';
import { TvFollowAside, TvFollowPicture } from './tv_follow_aside.tsx';

/**
 * A sport without an entry gives undefined, so its heading sets no `--tone` of its own.
 */
const SPORT_TONES = new Map([
  ['football', '#06d6a0'],
  ['basketball', '#ff9e64'],
  ['motorsport', '#ff6b9d'],
  ['rugby', '#ffd166'],
]);

/** Resolves with a follow when the viewer asks for its matches. */
export const openTvFollowScreen = (screen: ScreenContext) =>
  screen.navigator.push<FollowEntity>(<TvFollowScreen />, fadeRoute);

/** Where the focus is. The place finds a successor when the card with that key has gone. */
interface FocusedCard {
  readonly key: string;
  /**
   * Both positions date from the moment the card took the focus. They count only once the key is
   * no longer found.
   */
  readonly section: number;
  readonly index: number;
}

function TvFollowScreen() {
  const { t } = useTranslation();
  const { agendaStore } = useAgenda();
  const screen = useScreen();
  const route = useRoute();
  const follows = useNotifier(agendaStore, (store) => store.follows);
  const suggestions = useFollowSuggestions();
  // Built even while the suggestions are null, with an empty list in their place, because the
  // hooks below must run in every render, before the early return.
  const sections = buildFollowSections({ t, crests: useCrests(), follows }, suggestions ?? []);
  const { isRowFollowed, toggleTvFollowRow } = useFollowToggle();
  const [focused, setFocused] = useState<FocusedCard | null>(null);
  // The search card is no tile, so it has its own flag and `focused` stays at the last tile.
  const [isOnSearch, setIsOnSearch] = useState(false);
  const list = useRef<HTMLDivElement>(null);

  const followsStatus = useNotifier(agendaStore, (store) => store.followsState.kind);
  // `void` keeps the promise from being returned, since React would take a returned value for the
  // cleanup.
  useEffect(() => void agendaStore.refreshFollows(), [agendaStore]);

  // With the focus at section 1, index 3, and only three tiles left there, the index becomes
  // min(3, 2) = 2, the new last card. If section 1 was the last and has gone, section 0 is used.
  // The `!` here and below rely on at least one section with at least one tile.
  const inPlace = sections[Math.min(focused?.section ?? 0, sections.length - 1)]!.tiles;
  // The key comes before the place, so a card that has moved to another section or index is still
  // the current one.
  const current =
    sections.flatMap(({ tiles }) => tiles).find(({ key }) => key === focused?.key) ??
    inPlace[Math.min(focused?.index ?? 0, inPlace.length - 1)]!;
  // Set only when the focused card has gone and the search card does not have the focus. Once the
  // successor takes the focus, `setFocused` stores its key and this is null again.
  const successorKey = focused && focused.key !== current.key && !isOnSearch ? current.key : null;
  // A layout effect runs when the new cards are in the DOM but before the paint, so the viewer
  // sees no frame without a focused card.
  useLayoutEffect(() => {
    // While another page is on top, the focus must stay there. `route.isCurrent` is a dependency,
    // so the move is made up for when this page is current again.
    if (!successorKey || !route.isCurrent) return;
    // The keys are compared in code and not put into the selector, where quotes or other special
    // characters would need escaping.
    const cards = [...list.current!.querySelectorAll<HTMLElement>('[data-card]')];
    cards
      .find(({ dataset }) => dataset.card === successorKey)
      ?.querySelector<HTMLElement>('[tabindex]')
      ?.focus();
  }, [successorKey, route.isCurrent]);

  // Includes a pending change, so the hints and the aside flip together with the card's check
  // mark.
  const isFollowed = isRowFollowed(current);
  const hints = useActionHints(
    isOnSearch
      ? { ok: t('tvV2.agenda.hintSearch') }
      : {
          ok: t(isFollowed ? 'tvV2.agenda.hintUnfollow' : 'discovery.follow.tvHintFollow'),
          okLong: isFollowed && t('tvV2.agenda.hintMatches'),
        },
  );
  // Without the list, a card could not tell whether OK follows or unfollows.
  if (followsStatus !== 'ready' || !suggestions)
    return (
      <div className={`${shared.page} ${styles.frame}`}>
        <TvRailReplica />
        <div className={styles.waiting}>
          {followsStatus === 'failed' ? (
            <EmptyState
              glyph="loadFailed"
              text={t('discovery.common.error')}
              actions={[
                {
                  label: t('discovery.common.retry'),
                  // Fetches only the follows again, because "failed" is read from their state
                  // alone. The suggestions have no failed state here.
                  onPress: () => void agendaStore.refreshFollows(),
                  autofocus: true,
                },
              ]}
            />
          ) : (
            <Spinner size={40} />
          )}
        </div>
      </div>
    );

  return (
    <TvKeyHandler className={`${shared.page} ${styles.frame}`} onKey={({ key }) => directionOf(key) !== null}>
      <TvRailReplica />
      <TvHintedPage className={styles.page} hints={hints}>
        <header>
          <h1 className={shared.title}>{t('postRegistration.followTitle')}</h1>
          <p className={shared.soft}>{t('tvV2.agenda.followSubtitle')}</p>
        </header>
        <div className={styles.sections} ref={list}>
          <TvFocusScope>
            {sections.map(({ sport, tiles }, section) => {
              // The search card ends the last section's list, so the arrows reach it like another
              // card. The aside goes on showing the last focused tile meanwhile.
              const isLast = section === sections.length - 1;
              return (
                <section key={sport}>
                  <h2 className={shared.eyebrow} style={{ '--tone': SPORT_TONES.get(sport) }}>
                    {t(sportLabelKey(sport))}
                  </h2>
                  <TvFocusList className={styles.cards}>
                    {tiles.map((tile, index) => (
                      <div key={tile.key} className={styles.card} data-card={tile.key}>
                        <TvFocusable
                          variant="card"
                          label={tile.name}
                          autofocus={section === 0 && index === 0}
                          onActivate={() => void toggleTvFollowRow(tile)}
                          onLongPress={
                            tile.follow ? () => isRowFollowed(tile) && route.close(tile.follow) : undefined
                          }
                          onFocusChange={(hasFocus) =>
                            hasFocus && setFocused({ key: tile.key, section, index })
                          }
                        >
                          <span className={styles.face}>
                            <TvFollowPicture tile={tile} badgeSize={60} photoSize={88} />
                          </span>
                        </TvFocusable>
                        {isRowFollowed(tile) && (
                          <span className={styles.mark}>
                            <AppIcon glyph="check" size={tvScaled(16)} />
                          </span>
                        )}
                      </div>
                    ))}
                    {isLast && (
                      <TvFocusable
                        variant="card"
                        onActivate={() => void openFollowPicker(screen)}
                        onFocusChange={setIsOnSearch}
                      >
                        <span className={styles.search}>
                          <AppIcon glyph="search" size={tvScaled(20)} />
                          {t('tvV2.agenda.searchFollow')}
                        </span>
                      </TvFocusable>
                    )}
                  </TvFocusList>
                </section>
              );
            })}
          </TvFocusScope>
        </div>
        <TvFollowAside tile={current} isFollowed={isFollowed} />
      </TvHintedPage>
    </TvKeyHandler>
  );
}

/** A card shows the opposite of its state while its request runs, and takes no other request meanwhile. */
function useFollowToggle() {
  const { agendaStore } = useAgenda();
  const { followEditor } = useAgenda();
  const screen = useScreen();
  // Maps a card's key to the state that it shows during its request: true while following, false
  // while unfollowing. Each change makes a new map, because React ignores a state that is the same
  // object.
  const [pending, setPending] = useState<ReadonlyMap<string, boolean>>(new Map());
  return {
    // This must be `??`: a pending false has to win over a follow that is still in the list.
    isRowFollowed: ({ key, follow }: FollowTileData) => pending.get(key) ?? follow !== null,
    async toggleTvFollowRow({ key, follow, request }: FollowTileData) {
      if (pending.has(key)) return;
      // The updater gets the latest map, so requests of two cards that overlap do not erase each
      // other's entries.
      setPending((held) => new Map(held).set(key, !follow));
      // A tile with neither a follow nor a request sends nothing and counts as not done.
      const isDone = follow
        ? await followEditor.unfollow(follow)
        : request && (await followEditor.follow(request));
      // Removed after a refusal too: the card then shows again what its tile's `follow` says.
      setPending((held) => new Map([...held].filter(([other]) => other !== key)));
      if (isDone && screen.isMounted()) void agendaStore.ensureAgenda('month');
    },
  };
}
