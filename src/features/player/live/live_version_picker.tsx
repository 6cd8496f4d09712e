/*
 * Lets the viewer pick which version of a live channel plays. `showLiveVersionPicker` opens the
 * sheet, the pressed row hands its choice to the route's `close`, and that value becomes the
 * sheet's result. The automatic choice stands first and takes the focus; the offered qualities
 * follow, then the backups.
 */
import { useTranslation } from 'react-i18next';
import { OptionRow } from '#kit/controls/choices.tsx';
import { QualityTag } from '#kit/controls/quality_tag.tsx';
import { useKit } from '#kit/kit_services.ts';
import { useRoute } from '#kit/navigation/route_context.ts';
import { SheetPanel } from '#kit/overlays/sheet_panel.tsx';
import { showAdaptiveSheet } from '#kit/overlays/show_adaptive_sheet.tsx';
import type { ScreenContext } from '#kit/screen_context.ts';
import type { ChannelVersion, LiveChannel } from '#provider/catalogue/records.ts';
import { channelDisplayName } from '#text/channels/shown_name.ts';
import { buildVersionMenu } from '#text/version_menu.ts';
import styles from './live_version_picker.module.css';
import { offeredQualities } from './offered_qualities.ts';

/**
 * A version can be a copy of the channel's own record, because `offeredQualities` rebuilds SD
 * entries. Compare by `streamId`, not by identity.
 */
export type LiveVersionChoice = ChannelVersion | 'automatic';
interface PickerProps {
  channel: LiveChannel;
  /** The quality that the automatic choice would play. */
  autoLabel: string | undefined;
}

/** Resolves with undefined when the viewer dismisses it. */
export const showLiveVersionPicker = (screen: ScreenContext, picker: PickerProps) =>
  showAdaptiveSheet<LiveVersionChoice>(screen, <LiveVersionPicker {...picker} />);

function LiveVersionPicker({ channel, autoLabel }: PickerProps) {
  const { t } = useTranslation();
  const { close } = useRoute();
  const { isTvDevice } = useKit().device;
  // `offeredQualities` leaves the backups out, so appending them here lists nothing twice.
  const options = [...offeredQualities(channel), ...channel.versions.filter(({ isBackup }) => isBackup)];
  // The rows are read below by their index in `options`, so nothing may sort or filter either list
  // in between.
  const { rows } = buildVersionMenu(options, t);
  return (
    <SheetPanel title={channelDisplayName(channel)}>
      <p className={styles.hint}>{t('playerControls.chooseQualityHint')}</p>
      <OptionRow
        icon="sparkle"
        label={t('playerControls.qualityAutoRecommended')}
        detail={autoLabel}
        autofocus
        onPress={() => close('automatic')}
      />
      {options.map((version, i) => {
        // Not all providers name their streams. Such a row is called by its quality, and needs no tag.
        const name = version.label || rows[i]!.menuLabel;
        // A TV shows the bare quality text instead of the tag. Without a label neither appears,
        // since the name already comes from the menu row.
        const tag = isTvDevice ? version.quality : <QualityTag label={version.quality} />;
        return (
          <OptionRow
            key={version.streamId}
            icon="quality"
            label={version.isBackup ? `${name} (${t('playerControls.qualityBackup')})` : name}
            trailing={version.label && tag}
            onPress={() => close(version)}
          />
        );
      })}
    </SheetPanel>
  );
}
