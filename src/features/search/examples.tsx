/*
 * Gives the gallery one example for touch screens: a button that opens the search sheet over the
 * current screen, with the device taken from the search services.
 */
import { ActionButton } from '#kit/controls/action_button.tsx';
import type { Examples } from '#kit/gallery/examples.ts';
import { useScreen } from '#kit/screen_context.ts';
import { openSearch } from './screens/touch/search_sheet.tsx';
import { useSearch } from './search_services.ts';

export default { SearchSheet: SearchSheetExample } satisfies Examples;

/** Televisions search in a tab instead. */
function SearchSheetExample() {
  const screen = useScreen();
  const { device } = useSearch();
  return <ActionButton label="openSearch" onPress={() => void openSearch(screen, device)} />;
}
