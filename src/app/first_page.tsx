/*
 * Shows a heading and below it the demo channel, which plays on the platform taken from the
 * services. It keeps no state.
 */
import { DemoChannel } from './demo_channel.tsx';
import styles from './first_page.module.css';
import { useServices } from './services.ts';

/** Something to watch until the first screens stand. */
export function FirstPage() {
  const { platform } = useServices();
  return (
    <main className={styles.page}>
      <h1>Korvello</h1>
      <section className={styles.channel}>
        <DemoChannel platform={platform} />
      </section>
    </main>
  );
}
