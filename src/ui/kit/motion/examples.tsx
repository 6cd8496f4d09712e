import { animate, useMotionValue } from 'motion/react';
import { useEffect, useState } from 'react';
import type { Examples } from '../gallery/examples.ts';
import { GlassPanel } from '../gallery/glass_panel.tsx';
import styles from './examples.module.css';
import { PressScale } from './press_scale.tsx';
import { StaggeredEntrance } from './staggered_entrance.tsx';

function Entrance() {
  const controller = useMotionValue(0);
  const [round, setRound] = useState(0);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each round runs it anew
  useEffect(() => {
    controller.set(0);
    const running = animate(controller, 1, { duration: 1, ease: 'linear' });
    return () => running.stop();
  }, [controller, round]);
  return (
    <button type="button" className={styles.entrance} onClick={() => setRound(round + 1)}>
      {['One', 'Two', 'Three', 'Four', 'Five', 'Six'].map((name, index) => (
        <StaggeredEntrance key={name} controller={controller} index={index}>
          <div className={styles.card}>{name}</div>
        </StaggeredEntrance>
      ))}
    </button>
  );
}

function Press() {
  const [taps, setTaps] = useState(0);
  return (
    <PressScale onTap={() => setTaps(taps + 1)}>
      <div className={styles.card}>Tapped {taps} times</div>
    </PressScale>
  );
}

const Glass = () => (
  <div className={styles.picture}>
    <GlassPanel cornerRadius={20} tint="#0f141980">
      <div className={styles.glass}>Live now</div>
    </GlassPanel>
  </div>
);

export default { StaggeredEntrance: Entrance, PressScale: Press, GlassPanel: Glass } satisfies Examples;
