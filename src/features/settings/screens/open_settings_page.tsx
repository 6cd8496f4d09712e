/*
 * Opens one settings page by name. An entry with an `open` function runs that function, and an
 * entry with a component is pushed onto the navigator inside a frame with a title.
 */
import type { ComponentType } from 'react';
import { useTranslation } from 'react-i18next';
import { fadeInRoute } from '#kit/navigation/routes.tsx';
import { SettingsSubpage } from '#kit/pages/settings_subpage.tsx';
import type { ScreenContext } from '#kit/screen_context.ts';
import { SETTINGS_PAGE_LABELS, type SettingsPageName, type SettingsPages } from './settings_pages.ts';

export function openSettingsPage(
  screen: Required<ScreenContext>,
  pages: SettingsPages,
  name: SettingsPageName,
) {
  const page = pages[name];
  // A name that no feature has registered is ignored silently.
  if (!page) return;
  // This test also narrows the union, so `page.Page` is known to exist in the other branch.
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
