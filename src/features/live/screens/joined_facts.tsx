import { Fragment } from 'react';
import styles from './joined_facts.module.css';

/**
 * Joins facts into one line, as in "20:00 – 21:30 · Arena One". The longest is truncated
 * and empty ones are left out.
 */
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
