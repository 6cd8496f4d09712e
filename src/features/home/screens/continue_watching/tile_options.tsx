import { useTranslation } from 'react-i18next';
import { OptionRow } from '#kit/controls/choices.tsx';
import { useRoute } from '#kit/navigation/route_context.ts';
import { SheetPanel } from '#kit/overlays/sheet_panel.tsx';
import { showAdaptiveSheet } from '#kit/overlays/show_adaptive_sheet.tsx';
import type { ScreenContext } from '#kit/screen_context.ts';
import type { ContinueWatchingTile } from './continue_watching_tiles.ts';

type TileOption = 'openDetails' | 'remove';

/** The menu behind a long press: a sheet on phones, a dialog in wide windows and on a television. */
export const showTileOptions = (screen: ScreenContext, tile: ContinueWatchingTile, name: string) =>
  showAdaptiveSheet<TileOption>(screen, <TileOptions tile={tile} name={name} />, { maxWidth: 440 });

function TileOptions({ tile, name }: { tile: ContinueWatchingTile; name: string }) {
  const { t } = useTranslation();
  const { close } = useRoute();
  const hasDetails = tile.kind === 'progress';
  return (
    <SheetPanel title={name}>
      {hasDetails && (
        <OptionRow
          icon="information"
          label={t('explorer.viewDetails')}
          autofocus
          onPress={() => close('openDetails')}
        />
      )}
      <OptionRow
        icon="delete"
        iconColour="var(--error-colour)"
        label={t('explorer.removeFromList')}
        autofocus={!hasDetails}
        onPress={() => close('remove')}
      />
    </SheetPanel>
  );
}
