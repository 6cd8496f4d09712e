import { DemoChannel } from '../demo_channel.tsx';
import { useServices } from '../services.ts';
import styles from './phone_shell.module.css';

/** Where a signed-in viewer is at home: something to watch until the first tabs stand. */
export function PhoneShell() {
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
