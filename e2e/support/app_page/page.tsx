import '@fontsource/inter/400.css';
import '@fontsource/inter/500.css';
import '@fontsource/inter/600.css';
import '@fontsource/inter/700.css';
import '#app/base.css';
import { createRoot } from 'react-dom/client';
import { RootWidget } from '#app/root_widget.tsx';
import { createServices } from '#app/services.ts';
import { AppShell } from '#app/start/app_shell.tsx';
import { startUp } from '#app/start_up.ts';
import { connectPlatform } from '#platform/bridge.ts';
import type { NetworkLink } from '#platform/contract.ts';

// The whole application with its services exposed, on a network that tests can cut.
// "?offline" starts without one.
const platform = await connectPlatform();
let links: NetworkLink[] = location.search === '?offline' ? [] : ['wifi'];
const listeners = new Set<(links: NetworkLink[]) => void>();
const { services } = await createServices({
  ...platform,
  device: {
    ...platform.device,
    networkLinks: async () => links,
    onNetworkChange(listener) {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
  },
});
await startUp(services);

const tools = {
  services,
  setNetwork(changed: NetworkLink[]) {
    links = changed;
    for (const listener of [...listeners]) listener(changed);
  },
};
declare global {
  var application: typeof tools;
}
globalThis.application = tools;

createRoot(document.getElementById('root')!).render(
  <RootWidget services={services}>
    <AppShell />
  </RootWidget>,
);
