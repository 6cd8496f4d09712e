import type { AgendaHighlight, SportsEvent } from '#features/agenda';
import type { ExplorerFeed } from '#features/metadata';
import { useMinuteClock } from '#kit/use_minute_clock.ts';
import styles from '../explorer_screen.module.css';
import { ExplorerHero, type HeroPreview } from './explorer_hero.tsx';
import { ExplorerLiveHero } from './explorer_live_hero.tsx';

interface FeedHeroProps {
  heroes: ExplorerFeed['heroes'];
  highlight: AgendaHighlight | null;
  withScore: (match: SportsEvent) => SportsEvent;
  isActive: boolean;
  tvPreview?: HeroPreview | undefined;
}

/** The top of the home: a live event for as long as it lasts, and otherwise the rotating titles. */
export function FeedHero({ heroes, highlight, withScore, isActive, tvPreview }: FeedHeroProps) {
  const now = useMinuteClock(isActive && highlight !== null);
  if (highlight && (highlight.keepUntil ?? Number.POSITIVE_INFINITY) > now) {
    const event = withScore(highlight.event);
    const hasJustEnded = event.status === 'finished' && highlight.event.status !== 'finished';
    if (!hasJustEnded) return <ExplorerLiveHero highlight={{ ...highlight, event }} heroes={heroes} />;
  }
  if (heroes.length === 0) return null;
  return (
    <div className={styles.hero}>
      <ExplorerHero items={heroes} isActive={isActive} tvPreview={tvPreview} />
    </div>
  );
}
