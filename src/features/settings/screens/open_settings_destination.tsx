import type { ComponentType } from 'react';
import { useTranslation } from 'react-i18next';
import type { FeatureDestination } from '#core/services/destinations.ts';
import { fadeInRoute } from '#kit/navigation/routes.tsx';
import { SettingsSubpage } from '#kit/pages/settings_subpage.tsx';
import type { ScreenContext } from '#kit/screen_context.ts';
import {
  SETTINGS_DESTINATIONS,
  SETTINGS_PAGE_LABELS,
  type SettingsPageName,
  type SettingsPages,
} from './settings_pages.ts';

/** Opens the settings page for a destination, if a feature has registered that page. */
export function openSettingsDestination(
  screen: Required<ScreenContext>,
  pages: SettingsPages,
  destination: FeatureDestination,
) {
  const name = SETTINGS_DESTINATIONS[destination];
  if (name) openSettingsPage(screen, pages, name);
}

export function openSettingsPage(
  screen: Required<ScreenContext>,
  pages: SettingsPages,
  name: SettingsPageName,
) {
  const page = pages[name];
  if (!page) return;
  if ('open' in page) page.open(screen);
  else void screen.navigator.push(<NamedSubpage name={name} Page={page.Page} />, fadeInRoute);
}

/** A component of its own, so that the title updates when the language is changed on this page. */
function NamedSubpage({ name, Page }: { name: SettingsPageName; Page: ComponentType }) {
  const { t } = useTranslation();
  return (
    <SettingsSubpage title={t(SETTINGS_PAGE_LABELS[name].title)}>
      <Page />
    </SettingsSubpage>
  );
}
