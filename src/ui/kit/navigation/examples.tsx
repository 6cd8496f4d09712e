import { useState } from 'react';
import { ActionButton } from '../controls/action_button.tsx';
import type { Examples } from '../gallery/examples.ts';
import { useKit } from '../kit_services.ts';
import styles from './examples.module.css';
import type { RouteStyle } from './navigator.ts';
import { useBackInterceptor, useRoute } from './route_context.ts';
import { fadeInRoute, fadeRoute, playerRoute, tvFadeRoute } from './routes.tsx';

const ROUTES: Record<string, RouteStyle> = { fadeInRoute, fadeRoute, tvFadeRoute, playerRoute };

function Openers() {
  const { navigator } = useKit();
  const [answer, setAnswer] = useState('');
  return (
    <div className={styles.row}>
      {Object.entries(ROUTES).map(([name, route]) => (
        <ActionButton
          key={name}
          label={name}
          onPress={async () => {
            const result = await navigator.push<string>(<Page name={name} />, route);
            setAnswer(result ?? 'Back');
          }}
        />
      ))}
      <output>{answer}</output>
    </div>
  );
}

function Page({ name }: { name: string }) {
  const { close } = useRoute();
  const [isGuarded, setIsGuarded] = useState(false);
  useBackInterceptor(() => {
    setIsGuarded(false);
    return true;
  }, isGuarded);
  return (
    <main className={styles.page}>
      <h1>{name}</h1>
      <Openers />
      <div className={styles.row}>
        <ActionButton label="Close with a result" onPress={() => close('A result')} />
        <ActionButton
          label={isGuarded ? 'Keeps Back to itself once' : 'Closes with Back'}
          onPress={() => setIsGuarded(!isGuarded)}
        />
      </div>
    </main>
  );
}

export default { Navigator: Openers } satisfies Examples;
