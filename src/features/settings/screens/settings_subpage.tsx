import type { ComponentType, ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import type { FeatureDestination } from '../../../core/services/destinations.ts';
import { useRoute } from '../../../ui/kit/navigation/route_context.ts';
import { fadeInRoute } from '../../../ui/kit/navigation/routes.tsx';
import type { ScreenContext } from '../../../ui/kit/screen_context.ts';
import { AppIcon } from '../../../ui/kit/theme/app_icon.tsx';
import {
  SETTINGS_DESTINATIONS,
  SETTINGS_PAGE_LOOKS,
  type SettingsPageName,
  type SettingsPages,
} from './settings_pages.ts';
import styles from './settings_subpage.module.css';

/** One page of the settings on its own, with the way back above it. */
export function SettingsSubpage({ title, children }: { title: string; children: ReactNode }) {
  const { t } = useTranslation();
  const { close } = useRoute();
  return (
    <main className={styles.page}>
      <header>
        <button type="button" aria-label={t('common.back')} onClick={() => close()}>
          <AppIcon glyph="back" />
        </button>
        <h1>{title}</h1>
      </header>
      <div>{children}</div>
    </main>
  );
}

/** Opens the settings page that a destination names, if it names one that stands. */
export function openSettingsDestination(
  screen: Required<ScreenContext>,
  pages: SettingsPages,
  destination: FeatureDestination,
) {
  const name = SETTINGS_DESTINATIONS[destination];
  const page = name && pages[name];
  if (!page) return;
  if ('open' in page) page.open(screen);
  else void screen.navigator.push(<NamedSubpage name={name} Page={page.Page} />, fadeInRoute);
}

/** Its title follows a change of the language that is made on it. */
function NamedSubpage({ name, Page }: { name: SettingsPageName; Page: ComponentType }) {
  const { t } = useTranslation();
  const { title, label } = SETTINGS_PAGE_LOOKS[name];
  return (
    <SettingsSubpage title={t(label ?? title)}>
      <Page />
    </SettingsSubpage>
  );
}
