import { Fragment } from 'react';
import styles from './joined_facts.module.css';

/** "20:00 – 21:30 · Arena One" in one line, of which the longest gives way. Those that are not known are left out. */
export function JoinedFacts({ facts }: { facts: readonly (string | null | undefined | false)[] }) {
  const known = facts.filter((fact) => !!fact) as string[];
  const longest = Math.max(...known.map(({ length }) => length));
  return (
    <span className={styles.facts}>
      {known.map((fact, index) => (
        <Fragment key={index}>
          {index > 0 && ' · '}
          <bdi style={{ flexShrink: fact.length === longest ? 1 : 0 }}>{fact}</bdi>
        </Fragment>
      ))}
    </span>
  );
}
