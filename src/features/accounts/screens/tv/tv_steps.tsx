import styles from './tv_steps.module.css';

/** What is to be done on the phone, in order. */
export const TvSteps = ({ steps }: { steps: readonly string[] }) => (
  <ol className={styles.steps}>
    {steps.map((step) => (
      <li key={step}>{step}</li>
    ))}
  </ol>
);
