import { useTranslation } from 'react-i18next';
import { QualityChoiceRow } from '#kit/controls/quality_choice_row.tsx';
import { useRoute } from '#kit/navigation/route_context.ts';
import { SheetPanel } from '#kit/overlays/sheet_panel.tsx';
import { showAdaptiveSheet } from '#kit/overlays/show_adaptive_sheet.tsx';
import type { ScreenContext } from '#kit/screen_context.ts';
import { buildVersionOptions } from '#text/version_menu.ts';
import styles from './versions_dialog.module.css';

interface VersionsDialogProps {
  title: string;
  /** `streamId` is a series id for a series. `label` is the provider's, and is translated here. `note` follows the hint. */
  versions: readonly { streamId: number; label: string; note?: string | undefined }[];
  currentId: number | null;
}

/** Resolves with the id of the chosen version, or with undefined when the viewer dismisses it. */
export const showVersionsDialog = (screen: ScreenContext, props: VersionsDialogProps) =>
  showAdaptiveSheet<number>(screen, <VersionsDialog {...props} />);

function VersionsDialog({ title, versions, currentId }: VersionsDialogProps) {
  const { t } = useTranslation();
  const { close } = useRoute();
  const { rows, commonHint } = buildVersionOptions(
    versions.map(({ label }) => label),
    t,
  );
  const focusedAt = Math.max(
    versions.findIndex(({ streamId }) => streamId === currentId),
    0,
  );
  return (
    <SheetPanel title={title}>
      <p className={styles.hint}>{commonHint ?? t('playerControls.qualitiesAvailable')}</p>
      {versions.map(({ streamId, label, note }, at) => (
        <QualityChoiceRow
          key={streamId}
          quality={label}
          label={rows[at]!.menuLabel}
          detail={[rows[at]!.hint, note].filter(Boolean).join(' · ')}
          selected={streamId === currentId}
          autofocus={at === focusedAt}
          onSelect={() => close(streamId)}
        />
      ))}
    </SheetPanel>
  );
}
