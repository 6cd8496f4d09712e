import { useEffect } from 'react';
import type { Examples } from '#kit/gallery/examples.ts';
import { RemoteLiveBody } from './gallery/remote_live_body.tsx';
import { useLive } from './live_services.ts';

export default { RemoteLiveBody: RemoteLiveExample } satisfies Examples;

function RemoteLiveExample() {
  const { liveView } = useLive();
  useEffect(() => liveView.loadMissing(), [liveView]);
  return <RemoteLiveBody />;
}
