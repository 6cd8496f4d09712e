import '@fontsource/anton/400.css';
import '@fontsource/instrument-sans/400.css';
import '@fontsource/instrument-sans/500.css';
import '@fontsource/instrument-sans/600.css';
import '@fontsource/instrument-sans/700.css';
import '@fontsource/inter/400.css';
import '@fontsource/inter/500.css';
import '@fontsource/inter/600.css';
import '@fontsource/inter/700.css';
import '@fontsource/inter/800.css';
import '@fontsource/noto-emoji/400.css';
import '@fontsource/noto-sans-arabic/400.css';
import '@fontsource/noto-sans-arabic/700.css';
import './base.css';
import { StrictMode } from 'react';
import { createRoot } from 'react-dom/client';
import { reportBug } from '#core/services/failure.ts';
import { connectBrowserBackButton } from '#kit/navigation/browser_back_button.ts';
import { RootWidget } from './root_widget.tsx';
import { createServices } from './services.ts';
import { AppShell } from './start/app_shell.tsx';
import { hidePointer } from './start/hidden_pointer.ts';
import { startBackgroundWork, startUp } from './start_up.ts';

/** Draws the first screen as soon as what it needs is there. */
export async function openApplication(...given: Parameters<typeof createServices>) {
  const { services } = await createServices(...given);
  await startUp(services);
  connectBrowserBackButton(services.navigator);
  if (services.device.isTvDevice) hidePointer(services.platform);
  const isGallery =
    services.environment.environment === 'development' &&
    new URLSearchParams(location.search).get('page') === 'gallery';
  const HomePage = isGallery ? (await import('./gallery/gallery_page.tsx')).GalleryPage : AppShell;
  createRoot(document.getElementById('root')!, {
    onCaughtError: reportBug,
    onUncaughtError: reportBug,
  }).render(
    <StrictMode>
      <RootWidget services={services}>
        <HomePage />
      </RootWidget>
    </StrictMode>,
  );
  startBackgroundWork(services);
}
