/*
 * Opens a sheet with a short list of channels and hands the picked one to a callback.
 * `showChannelChooser` waits for the sheet's result, and a row supplies it by closing the route
 * with its own channel. The callback therefore runs after the sheet has returned, not inside the
 * row's tap handler.
 */
import { useTranslation } from 'react-i18next';
import { useKit } from '#kit/kit_services.ts';
import { useRoute } from '#kit/navigation/route_context.ts';
import { SheetSurface } from '#kit/overlays/sheet_panel.tsx';
import { showAdaptiveSheet } from '#kit/overlays/show_adaptive_sheet.tsx';
import { PressableSurface } from '#kit/pressable/pressable_surface.tsx';
import { TitleLine } from '#kit/pressable/small_views.tsx';
import type { ScreenContext } from '#kit/screen_context.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { formatLine } from '#kit/theme/formats.ts';
import type { EventChannel } from '../data/records.ts';
import styles from './channel_chooser.module.css';

/**
 * Options beyond the sixth are dropped without notice, so the order of the list matters: of eight
 * channels, the last two can't be picked.
 */
const MOST_OPTIONS = 6;

/** Lets the viewer pick a channel. The sheet has closed by the time `onChosen` runs. */
export async function showChannelChooser(
  screen: ScreenContext,
  options: readonly EventChannel[],
  onChosen: (channel: EventChannel) => void,
) {
  const chosen = await showAdaptiveSheet<EventChannel>(screen, <ChannelChooser options={options} />);
  // An empty result means that nothing was picked, and `onChosen` is then not called.
  if (chosen) onChosen(chosen);
}

/**
 * Must be rendered inside the route that the sheet opens, because `useRoute` supplies the `close`
 * that carries the choice back. The first row takes the focus, which gives a remote control a
 * starting point.
 */
function ChannelChooser({ options }: { options: readonly EventChannel[] }) {
  const { t } = useTranslation();
  const route = useRoute();
  const { isTvDevice } = useKit().device;
  return (
    <SheetSurface label={t('discovery.live.choose')}>
      <div className={styles.content} data-tv={isTvDevice || undefined}>
        <TitleLine title={t('discovery.live.choose')} />
        <p className={styles.hint}>{t('discovery.live.chooseHint')}</p>
        {options.slice(0, MOST_OPTIONS).map((option, index) => (
          <PressableSurface
            key={option.streamId}
            onTap={() => route.close(option)}
            cornerRadius={12}
            shape="list"
            showRing
            autofocus={index === 0}
          >
            {() => (
              <span className={styles.row}>
                <AppIcon glyph="liveTv" size="1.6em" style={{ opacity: 0.7, flex: 'none' }} />
                <bdi>{formatLine([option.name, option.quality])}</bdi>
              </span>
            )}
          </PressableSurface>
        ))}
      </div>
    </SheetSurface>
  );
}
