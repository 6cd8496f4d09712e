/*
 * Renders the facts from `useTitleFacts` as a list, with a star before the rating and a style of
 * its own for the quality.
 */
import type { KnownFacts } from '#features/catalogue';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { type FactPlace, useTitleFacts } from '../../data/title_facts.ts';
import styles from './fact_row.module.css';

/** The facts of a title on one line, the rating first. */
export function FactRow({ place, known }: { place: FactPlace; known: KnownFacts }) {
  const facts = useTitleFacts(place, known);
  // `toSorted` works on a copy, so the array from the hook keeps its order. The sort is stable: a,
  // rating, b becomes rating, a, b.
  return (
    <ul className={styles.facts}>
      {facts
        .toSorted((a, b) => Number(b.id === 'rating') - Number(a.id === 'rating'))
        .map(({ id, text }) => (
          <li key={id}>
            {id === 'rating' && <AppIcon glyph="star" size="1.15em" colour="var(--amber-colour)" />}
            {id === 'rating' ? (
              <b>{text}</b>
            ) : (
              <bdi className={id === 'quality' ? styles.quality : undefined}>{text}</bdi>
            )}
          </li>
        ))}
    </ul>
  );
}
