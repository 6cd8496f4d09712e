import { useTranslation } from 'react-i18next';
import { Spinner } from '#kit/motion/spinner.tsx';
import { EmptyState } from '#kit/panels/panels.tsx';
import { PressableSurface } from '#kit/pressable/pressable_surface.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useOffer } from '#kit/use_offer.ts';
import { findNamedHit, hitCount, phoneBestMatch } from '../../services/search_hits.ts';
import { type SearchState, shouldAskMoodFirst } from '../../stores/search_session.ts';
import { LiveAnswerPanel } from '../live/live_answer_panel.tsx';
import type { SearchOpeners } from '../search_hooks.ts';
import {
  BestMatchCard,
  SearchActorsStrip,
  SearchChannelSection,
  SearchPosterSection,
} from './hit_sections.tsx';
import styles from './search_results.module.css';

interface SearchResultsViewProps {
  state: SearchState;
  openers: SearchOpeners;
  onAskAi: () => void;
  onRetry: () => void;
}

/** In characters. The mood roulette can do nothing with less. */
const SHORTEST_WISH = 4;

export function SearchResultsView({ state, openers, onAskAi, onRetry }: SearchResultsViewProps) {
  const { t } = useTranslation();
  const { results, answer, phase, awaited } = state;
  const hasTitles = useOffer('titles');
  const query = state.text.trim();
  if (phase === 'idle') return null;
  const isWish = hasTitles && shouldAskMoodFirst(state);
  const hasHits = hitCount(results) + answer.actors.length > 0;
  if (!hasHits && (awaited || phase === 'searching'))
    return (
      <div className={styles.status} role="status">
        <Spinner size={28} colour="var(--accent-colour)" />
        {awaited && t(awaited === 'catalogue' ? 'search.indexing' : 'tvV2.search.searching')}
      </div>
    );
  if (!hasHits && state.hasFailed)
    return (
      <EmptyState
        glyph="loadFailed"
        title={t('search.failed')}
        actions={[{ label: t('common.retry'), onPress: onRetry }]}
      />
    );
  if (!hasHits && !isWish && !answer.liveEvents)
    return <EmptyState glyph="nothingFound" title={t('search.noneFound')} text={t('search.tryDifferent')} />;
  return (
    <>
      {!hasHits && !answer.liveEvents && <p className={styles.noneFound}>{t('search.noneFound')}</p>}
      {isWish && <AskAiCard prominent query={query} onTap={onAskAi} />}
      {answer.liveEvents && <LiveAnswerPanel answer={answer.liveEvents} query={query} />}
      {state.hasOnlySimilar && <p className={styles.noneFound}>{t('search.similarNames', { query })}</p>}
      {hasHits && <SearchResultsList state={state} openers={openers} />}
      {hasTitles && hasHits && !isWish && query.length >= SHORTEST_WISH && (
        <AskAiCard prominent={false} query={query} onTap={onAskAi} />
      )}
    </>
  );
}

function SearchResultsList({ state, openers }: Pick<SearchResultsViewProps, 'state' | 'openers'>) {
  const { t } = useTranslation();
  const { results, answer, text, phase } = state;
  const onHit = openers.openSearchHit;
  const best = phoneBestMatch(results, text);
  const namesChannel = !best && !!findNamedHit(results.channels.slice(0, 1), text);
  const channels = <SearchChannelSection items={results.channels} onTap={onHit} />;
  return (
    <>
      {best && <BestMatchCard item={best} onHit={onHit} />}
      {namesChannel && channels}
      <SearchPosterSection title={t('search.movies')} items={results.movies} onTap={onHit} />
      <SearchPosterSection title={t('search.series')} items={results.series} onTap={onHit} />
      {!namesChannel && channels}
      <SearchActorsStrip actors={answer.actors} onActor={openers.openActorFromSearch} />
      {phase === 'searching' && answer.actors.length === 0 && (
        <div className={styles.waiting}>
          <Spinner size={18} stroke={2} />
        </div>
      )}
    </>
  );
}

/** Offers to hand the query to the mood roulette. */
function AskAiCard({ query, prominent, onTap }: { query: string; prominent: boolean; onTap: () => void }) {
  const { t } = useTranslation();
  return (
    <PressableSurface shape="list" showRing cornerRadius={prominent ? 20 : 14} onTap={onTap}>
      {() =>
        prominent ? (
          <div className={styles.ask}>
            <span className={styles.disc}>
              <AppIcon glyph="sparkle" size="1.6em" />
            </span>
            <div>
              <small>{t('features.moodRoulette.title')}</small>
              <b>{t('discovery.search.askAi')}</b>
              <i>{t('discovery.search.quoted', { query })}</i>
            </div>
            <AppIcon glyph="chevronRight" size="1.85em" />
          </div>
        ) : (
          <p className={styles.askLine}>
            {t('discovery.search.notWhatYouWanted')} <b>{t('discovery.search.askAi')}</b>
          </p>
        )
      }
    </PressableSurface>
  );
}
