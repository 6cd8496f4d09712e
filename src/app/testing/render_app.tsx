import { render } from '@testing-library/react';
import type { ReactNode } from 'react';
import { onTestFinished } from 'vitest';
import type { Language } from '#core/services/app_language.ts';
import { FEATURE_HINTS } from '#features/engagement';
import { createTestPlatform } from '#host/testing/platform.ts';
import type { Platform } from '#platform/platform.ts';
import { RootWidget } from '../root_widget.tsx';
import { createServices, type Services } from '../services.ts';
import { startUp } from '../start_up.ts';

export type RenderOptions = NonNullable<Parameters<typeof createTestPlatform>[0]> & {
  language?: Language;
  ramMb?: number;
  /** Whether the one-time feature hints appear. By default they count as seen. */
  showsHints?: boolean;
  /** Runs after start-up and before the screen is rendered. */
  prepare?: (services: Services) => Promise<unknown>;
};

/**
 * Renders a screen in its own application on the real host modules. Everything is disposed of after the test.
 */
export async function renderApp(screen: ReactNode, options: RenderOptions = {}) {
  const platform = await createTestPlatform(options);
  if (options.ramMb) pretendMemory(platform, options.ramMb);
  const { services, dispose } = await createServices(platform);
  await startUp(services);
  if (!options.showsHints) for (const id of FEATURE_HINTS) services.featureUsage.markHintShown(id);
  if (options.language) await services.appLanguage.change(options.language);
  await options.prepare?.(services);
  const view = render(<RootWidget services={services}>{screen}</RootWidget>);
  onTestFinished(async () => {
    view.unmount();
    dispose();
    await platform.dispose();
  });
  return { ...view, services, platform };
}

function pretendMemory(platform: Platform, ramMb: number) {
  const { channel } = platform;
  platform.channel = (name) => ({
    ...channel(name),
    invoke: async (method, argument) =>
      method === 'getTotalMemoryMB' ? ramMb : channel(name).invoke(method, argument),
  });
}
