import { useTranslation } from 'react-i18next';
import { QualityChoiceRow } from '#kit/controls/quality_choice_row.tsx';
import { useRoute } from '#kit/navigation/route_context.ts';
import { SheetPanel } from '#kit/overlays/sheet_panel.tsx';
import { showAdaptiveSheet } from '#kit/overlays/show_adaptive_sheet.tsx';
import type { ScreenContext } from '#kit/screen_context.ts';
import { formatLine } from '#kit/theme/formats.ts';
import { buildVersionMenu, type VersionOption } from '#text/version_menu.ts';
import styles from './versions_dialog.module.css';

export interface VersionRow
  extends Pick<VersionOption, 'streamId' | 'quality' | 'label' | 'qualityKnown' | 'languages'> {
  /** Follows the hint. */
  note?: string | undefined;
}

interface VersionsDialogProps {
  /** `streamId` is a series id for a series. */
  versions: readonly VersionRow[];
  currentId: number | null;
}

/** Resolves with the id of the chosen version, or with undefined when the viewer dismisses it. */
export const showVersionsDialog = (screen: ScreenContext, props: VersionsDialogProps) =>
  showAdaptiveSheet<number>(screen, <VersionsDialog {...props} />);

function VersionsDialog({ versions, currentId }: VersionsDialogProps) {
  const { t, i18n } = useTranslation();
  const { close } = useRoute();
  const { rows, commonHint } = buildVersionMenu(versions, t, i18n.language);
  const focusedAt = Math.max(
    versions.findIndex(({ streamId }) => streamId === currentId),
    0,
  );
  return (
    <SheetPanel title={t('mediaDetail.whichVersion')}>
      <p className={styles.hint}>{commonHint ?? t('playerControls.qualitiesAvailable')}</p>
      {versions.map(({ streamId, quality, qualityKnown, note }, at) => (
        <QualityChoiceRow
          key={streamId}
          quality={qualityKnown === false ? '' : quality}
          label={rows[at]!.menuLabel}
          detail={formatLine([rows[at]!.hint, note])}
          selected={streamId === currentId}
          autofocus={at === focusedAt}
          onSelect={() => close(streamId)}
        />
      ))}
    </SheetPanel>
  );
}
