import { useLayoutEffect, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { useChannelMatcher } from '#features/agenda';
import { useLauncher } from '#features/launcher';
import type { WatchProgressItem } from '#features/library';
import { animateScroll } from '#kit/focus/ensure_visible.ts';
import { TvKeyHandler } from '#kit/focus/focus_area.tsx';
import type { ListFocus } from '#kit/focus/list_focus.ts';
import { isRightToLeft, stepAlong } from '#kit/focus/remote_keys.ts';
import { TvButton, TvLandscapeCard } from '#kit/focus/tv_controls.tsx';
import { TvFocusList, useListFocus } from '#kit/focus/tv_focus_list.tsx';
import { useTvScaleFactor } from '#kit/layout/tv_scale.ts';
import { useScreen } from '#kit/screen_context.ts';
import { captionHeight } from '#kit/tv_detail/tv_card_caption.tsx';
import { TvTitledRail } from '#kit/tv_detail/tv_detail_frame.tsx';
import { TvPersonTile, TvPosterTile, type TvTileProps } from '#kit/tv_detail/tv_detail_tiles.tsx';
import { TV_POSTER, TV_RAIL } from '#kit/tv_detail/tv_rail.tsx';
import { useOffer } from '#kit/use_offer.ts';
import { useSearch } from '../../search_services.ts';
import { mergeGuideLines, type TvSearchGuideLine } from '../../services/guide_lines.ts';
import { keyOfHit, type SmartSearchItem } from '../../services/search_hits.ts';
import { type SearchState, shouldAskMoodFirst } from '../../stores/search_session.ts';
import { type SearchOpeners, useHitFact, usePlayChannel, useShownHit } from '../search_hooks.ts';
import { TvAskMoodCard } from './tv_ask_mood_card.tsx';
import styles from './tv_search.module.css';
import {
  TvChannelArt,
  TvSearchGuideRow,
  TvSearchStatusPanel,
  TvSearchTopResultCard,
} from './tv_search_cards.tsx';
import type { TvSearchZone } from './tv_search_rows.ts';

interface RowProps {
  state: SearchState;
  openers: SearchOpeners;
  onZone: (zone: TvSearchZone) => void;
}

const MOST_ACTORS = 6;
const POSTERS_IN_VIEW = 6;
/** A poster and the gap after it. */
const FILM_STEP = TV_POSTER.width + TV_RAIL.gap;

export function TvSearchResultView({
  best,
  resume,
  askRow: focus,
  onAskMood,
  onRetry,
  ...row
}: RowProps & {
  best: SmartSearchItem | undefined;
  resume: WatchProgressItem | null;
  askRow: ListFocus;
  onAskMood: () => void;
  onRetry: () => void;
}) {
  const { t } = useTranslation();
  const { state, openers, onZone } = row;
  const { results, answer } = state;
  const query = state.text.trim();
  const matcher = useChannelMatcher();
  const events = [...(answer.liveEvents?.events ?? []), ...(answer.liveEvents?.next ?? [])];
  const guideLines = mergeGuideLines(
    events.map((event) => matcher.withChannelMatches(event)),
    state.programmes,
  );
  const withoutBest = (hits: readonly SmartSearchItem[]) => hits.filter((hit) => hit !== best);
  const [series, channels] = [withoutBest(results.series), withoutBest(results.channels)];
  const hasTitles = useOffer('titles');
  const asksFirst = hasTitles && shouldAskMoodFirst(state);
  const hasPeopleOrGuide = answer.actors.length + guideLines.length > 0;
  const hasNothing = !best && !hasPeopleOrGuide;
  const askRow = { focus, className: styles.row, onFocusChange: () => onZone('ask') };
  return (
    <>
      {asksFirst && (
        <TvFocusList {...askRow}>
          <TvAskMoodCard
            title={t('tvV2.search.askMoodTitle')}
            body={t('tvV2.search.askMoodBody', { query })}
            height={118}
            onActivate={onAskMood}
          />
        </TvFocusList>
      )}
      {hasNothing && <TvSearchStatusPanel state={state} />}
      {state.hasOnlySimilar && <p className={styles.similar}>{t('search.similarNames', { query })}</p>}
      {best && <BestMatchRow {...row} best={best} resume={resume} films={withoutBest(results.movies)} />}
      {hasPeopleOrGuide && <PeopleAndGuideRow {...row} lines={guideLines} />}
      {/* The key makes a rail start at its first tile for each new query. */}
      <div key={query} className={styles.rail}>
        {series.length > 0 && (
          <TvTitledRail
            title={t('tvV2.search.seriesCount', { count: series.length })}
            count={series.length}
            itemKey={(index) => keyOfHit(series[index]!)}
            tileWidth={TV_POSTER.width}
            rowHeight={TV_POSTER.height + captionHeight({ hasDetail: true })}
            onFocus={() => onZone('poster')}
            tileBuilder={(index, focusNode) => (
              <HitPoster
                hit={series[index]!}
                focusNode={focusNode}
                onActivate={() => openers.openSearchHit(series[index]!)}
              />
            )}
          />
        )}
        {channels.length > 0 && (
          <TvChannelsRail
            title={t('tvV2.search.channelsCount', { count: channels.length })}
            channels={channels}
            onFocus={() => onZone('programme')}
            onOpen={openers.openSearchHit}
          />
        )}
      </div>
      {hasNothing && state.hasFailed && !state.awaited && (
        <TvFocusList {...askRow} style={{ display: 'flex' }}>
          <TvButton icon="retry" label={t('common.retry')} height={52} fontSize={19} onPressed={onRetry} />
        </TvFocusList>
      )}
      {hasTitles && !asksFirst && !hasNothing && (
        <TvFocusList {...askRow} style={{ display: 'flex' }}>
          <TvButton
            icon="sparkle"
            label={t('tvV2.search.askMoodShort')}
            height={52}
            fontSize={19}
            onPressed={onAskMood}
          />
        </TvFocusList>
      )}
    </>
  );
}

function HitPoster({ hit, isInView, ...tile }: TvTileProps & { hit: SmartSearchItem; isInView?: boolean }) {
  const shown = useShownHit(hit, isInView);
  return (
    <TvPosterTile
      look={shown}
      title={shown.name}
      subtitle={useHitFact(hit, shown.name)}
      {...TV_POSTER}
      {...tile}
    />
  );
}

export const TvChannelsRail = ({
  title,
  channels,
  onFocus,
  onOpen,
}: {
  title: string;
  channels: readonly SmartSearchItem[];
  onFocus: () => void;
  onOpen: (channel: SmartSearchItem) => void;
}) => (
  <TvTitledRail
    title={title}
    count={channels.length}
    itemKey={(index) => keyOfHit(channels[index]!)}
    tileWidth={240}
    rowHeight={135 + captionHeight({ hasDetail: true })}
    onFocus={onFocus}
    tileBuilder={(index, focusNode) => (
      <HitChannel hit={channels[index]!} focusNode={focusNode} onActivate={() => onOpen(channels[index]!)} />
    )}
  />
);

const HitChannel = ({ hit, ...card }: TvTileProps & { hit: SmartSearchItem }) => (
  <TvLandscapeCard title={hit.title} detail={useHitFact(hit, hit.title)} width={240} height={135} {...card}>
    <TvChannelArt logo={hit.image} width={196} height={91} />
  </TvLandscapeCard>
);

function BestMatchRow({
  state,
  openers,
  onZone,
  best,
  resume,
  films,
}: RowProps & {
  best: SmartSearchItem;
  resume: WatchProgressItem | null;
  films: readonly SmartSearchItem[];
}) {
  const { t } = useTranslation();
  const screen = useScreen();
  const { launcher } = useLauncher();
  const row = useListFocus();
  const scale = useTvScaleFactor();
  const strip = useRef<HTMLDivElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: Down leads to the best match of each new query
  useLayoutEffect(() => {
    row.currentIndex = 0;
    if (strip.current) strip.current.scrollLeft = 0;
  }, [row, state.text]);

  const handleFocus = (index: number) => {
    onZone(index === 0 ? 'best' : 'poster');
    const start = Math.max(0, index - 1) * FILM_STEP * scale;
    if (strip.current)
      animateScroll(strip.current, { left: isRightToLeft(strip.current) ? -start : start }, 150);
  };
  const open = () => openers.openSearchHit(best);
  const resumeOrOpen = () => {
    if (!resume) return open();
    openers.rememberQuery();
    void launcher.play(screen, { kind: 'resume', entry: resume });
  };
  return (
    <TvFocusList focus={row} className={`${styles.row} ${styles.columns}`} onFocusChange={handleFocus}>
      <section aria-label={t('search.bestMatch')}>
        <h2 className={styles.heading}>{t('search.bestMatch')}</h2>
        <TvSearchTopResultCard item={best} resume={resume} onActivate={resumeOrOpen} onLongPress={open} />
      </section>
      {films.length > 0 && (
        <section className={styles.films}>
          <h2 className={styles.heading}>{t('tvV2.search.moviesCount', { count: films.length })}</h2>
          <div ref={strip} className={styles.strip}>
            {films.map((film, index) => (
              <HitPoster
                key={keyOfHit(film)}
                hit={film}
                isInView={index < POSTERS_IN_VIEW}
                onActivate={() => openers.openSearchHit(film)}
              />
            ))}
          </div>
        </section>
      )}
    </TvFocusList>
  );
}

function PeopleAndGuideRow({
  state,
  openers,
  onZone,
  lines,
}: RowProps & { lines: readonly TvSearchGuideLine[] }) {
  const { t } = useTranslation();
  const { destinations } = useSearch();
  const playChannel = usePlayChannel();
  const row = useListFocus();
  const pictured = state.answer.actors.filter(({ actorPhoto }) => actorPhoto);
  const actors = (pictured.length > 0 ? pictured : state.answer.actors).slice(0, MOST_ACTORS);
  const itemCount = actors.length + lines.length;

  const openGuideLine = ({ streamId, channelName, pickVersion }: TvSearchGuideLine) => {
    openers.rememberQuery();
    if (streamId === null || !channelName) destinations.open('nextUp');
    else playChannel({ name: channelName, streamId, chooseVersion: pickVersion });
  };
  /** The guide's lines lie one under the other, so Up and Down move between them too. */
  const moveInGuide = (step: number) => {
    const next = row.currentIndex + step;
    if (step === 0 || next < actors.length || next >= itemCount) return false;
    row.focusItem(next);
    return true;
  };
  return (
    <TvFocusList
      focus={row}
      className={`${styles.row} ${styles.columns}`}
      onFocusChange={(index) => onZone(index < actors.length ? 'actor' : 'programme')}
    >
      {actors.length > 0 && (
        <section aria-label={t('search.actors')}>
          <h2 className={styles.heading}>{t('search.actors')}</h2>
          <div className={styles.people}>
            {actors.map((actor) => (
              <TvPersonTile
                key={actor.actorId}
                name={actor.actorName}
                photoUrl={actor.actorPhoto}
                avatarSize={84}
                width={96}
                onActivate={() => openers.openActorFromSearch(actor)}
              />
            ))}
          </div>
        </section>
      )}
      {lines.length > 0 && (
        <section className={styles.guide} aria-label={t('tvV2.search.guideTitle')}>
          <h2 className={styles.heading}>{t('tvV2.search.guideTitle')}</h2>
          <TvKeyHandler className={styles.lines} onKey={(event) => moveInGuide(stepAlong('vertical', event))}>
            {lines.map((line) => (
              <TvSearchGuideRow
                key={`${line.title} ${line.streamId} ${line.startsAt}`}
                line={line}
                onActivate={() => openGuideLine(line)}
              />
            ))}
          </TvKeyHandler>
        </section>
      )}
    </TvFocusList>
  );
}
