import styles from './tv_steps.module.css';

/** The numbered steps to follow on the phone. */
export const TvSteps = ({ steps }: { steps: readonly string[] }) => (
  <ol className={styles.steps}>
    {steps.map((step) => (
      <li key={step}>{step}</li>
    ))}
  </ol>
);
