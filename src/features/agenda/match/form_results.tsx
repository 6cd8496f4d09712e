/*
 * Shows a translated mark for each result, with a text key built from the result's value, or a
 * dash when there are none.
 */
import { useTranslation } from 'react-i18next';
import type { FormResult } from '../data/records.ts';
import styles from './form_results.module.css';

/** A team's latest results. */
export function FormResults({ results }: { results: readonly FormResult[] }) {
  const { t } = useTranslation();
  return (
    <span className={styles.results}>
      {results.length === 0 && '–'}
      {results.map((result, index) => (
        <b key={index} data-result={result}>
          {t(`discovery.match.form${result}`)}
        </b>
      ))}
    </span>
  );
}
