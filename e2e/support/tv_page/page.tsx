import '@fontsource/inter/400.css';
import '@fontsource/inter/600.css';
import '@fontsource/inter/700.css';
import '@fontsource/noto-sans-arabic/400.css';
import '@fontsource/noto-sans-arabic/700.css';
import '#app/base.css';
import { StrictMode, useEffect, useState } from 'react';
import { createRoot } from 'react-dom/client';
import { allPlaces } from '#app/places.ts';
import { RootWidget } from '#app/root_widget.tsx';
import { createServices } from '#app/services.ts';
import { AppShell } from '#app/start/app_shell.tsx';
import { startUp } from '#app/start_up.ts';
import { TvShell } from '#app/tv/tv_shell.tsx';
import type { TvTab } from '#app/tv/tv_tabs.ts';
import { TvButton } from '#kit/focus/tv_controls.tsx';
import { TvFocusList, TvFocusScope } from '#kit/focus/tv_focus_list.tsx';
import { connectBrowserBackButton } from '#kit/navigation/browser_back_button.ts';
import { connectPlatform } from '#platform/bridge.ts';

/** The television's shell with pages of rows, on the real host; the whole application with `?all`. */
const platform = await connectPlatform();
let quits = 0;
const { services } = await createServices({
  ...platform,
  device: { ...platform.device, quit: () => void quits++ },
});
await startUp(services);
connectBrowserBackButton(services.navigator);

const tools = {
  services,
  get quits() {
    return quits;
  },
};
declare global {
  var tvShell: typeof tools;
}
globalThis.tvShell = tools;

function tabNamed(name: string, { loadsFor = 0 } = {}): TvTab {
  return {
    Page() {
      const [isLoaded, setIsLoaded] = useState(loadsFor === 0);
      const [presses, setPresses] = useState(0);
      useEffect(() => {
        const timer = setTimeout(() => setIsLoaded(true), loadsFor);
        return () => clearTimeout(timer);
      }, [loadsFor]);
      if (!isLoaded) return <p>{`${name} loads`}</p>;
      return (
        <TvFocusScope>
          <div style={{ height: '100%', overflow: 'auto', padding: 40 }}>
            <h1>{`${name}, pressed ${presses}`}</h1>
            {Array.from({ length: 12 }, (_, row) => (
              <div key={row} style={{ margin: '30px 0' }}>
                <TvFocusList style={{ display: 'flex', gap: 30 }}>
                  {Array.from({ length: 4 }, (_, column) => (
                    <TvButton
                      key={column}
                      label={`${name} ${row}.${column}`}
                      onPressed={() => setPresses(presses + 1)}
                    />
                  ))}
                </TvFocusList>
              </div>
            ))}
          </div>
        </TvFocusScope>
      );
    },
  };
}
const places: typeof allPlaces = {
  ...allPlaces,
  tvTabs: {
    home: tabNamed('Home'),
    search: tabNamed('Search'),
    liveTv: tabNamed('Live'),
    movies: tabNamed('Films', { loadsFor: 2500 }),
    series: tabNamed('Series'),
    agenda: { Page: () => <p>Nothing on</p> },
  },
};

createRoot(document.getElementById('root')!).render(
  <StrictMode>
    <RootWidget services={services}>
      {location.search === '?all' ? <AppShell /> : <TvShell places={places} />}
    </RootWidget>
  </StrictMode>,
);
