import type { Platform } from '../platform/platform.ts';
import { DemoChannel } from './demo_channel.tsx';
import styles from './first_page.module.css';

/** Something to watch until the first screens stand. */
export function FirstPage({ platform }: { platform: Platform }) {
  return (
    <main className={styles.page}>
      <h1>Korvello</h1>
      <section className={styles.channel}>
        <DemoChannel platform={platform} />
      </section>
    </main>
  );
}
