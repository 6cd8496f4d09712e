import { render } from '@testing-library/react';
import type { ReactNode } from 'react';
import { onTestFinished } from 'vitest';
import { createTestPlatform } from '../../../host/testing/platform.ts';
import { RootWidget } from '../root_widget.tsx';
import { createServices } from '../services.ts';
import type { Language } from '../texts.ts';

/** A screen in a whole application of its own, on the real host modules; all of it ends with the test. */
export async function renderApp(
  screen: ReactNode,
  options: Parameters<typeof createTestPlatform>[0] & { language?: Language } = {},
) {
  const platform = await createTestPlatform(options);
  const { services, dispose } = await createServices(platform);
  await services.texts.changeLanguage(options.language ?? 'en');
  const view = render(<RootWidget services={services}>{screen}</RootWidget>);
  onTestFinished(async () => {
    view.unmount();
    dispose();
    await platform.dispose();
  });
  return { ...view, services, platform };
}
