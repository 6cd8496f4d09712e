/*
 * Gives the gallery a working example of the top navigation bar, with its own selected tab in
 * place of a shell's.
 */
import { useState } from 'react';
import type { MainTab } from '#core/services/destinations.ts';
import type { Examples } from '#kit/gallery/examples.ts';
import { ShellTopNavBar } from '../gallery/shell_top_nav_bar.tsx';
import { allPlaces } from '../places.ts';
import { shownTabs } from './main_tabs.ts';

function ShellTopNavBarExample() {
  const [selected, setSelected] = useState<MainTab>('explorer');
  // Built from the real places with compact width and an agenda, so the example follows changes to
  // the registered tabs.
  const tabs = shownTabs(allPlaces.tabs, { isCompactWidth: true, hasAgenda: true });
  return <ShellTopNavBar places={allPlaces} tabs={tabs} selected={selected} onSelect={setSelected} />;
}

export default { ShellTopNavBar: ShellTopNavBarExample } satisfies Examples;
