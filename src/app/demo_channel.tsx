import { useEffect, useState } from 'react';
import type { Platform } from '../platform/platform.ts';

/** Plays one channel until the first screens stand. */
export function DemoChannel({ platform }: { platform: Platform }) {
  const [facts, setFacts] = useState('');
  useEffect(() => {
    platform.device.facts().then((device) => setFacts(JSON.stringify(device)), console.error);
  }, [platform]);
  return <p>{facts}</p>;
}
