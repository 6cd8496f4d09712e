import { useTranslation } from 'react-i18next';
import { SegmentedControl } from '#kit/controls/choices.tsx';
import type { TvViewMode } from '../../stores/live_view.ts';

/** Switches between the list and the guide. */
export function TvViewModeSwitch({
  mode,
  onChange,
}: {
  mode: TvViewMode;
  onChange: (mode: TvViewMode) => void;
}) {
  const { t } = useTranslation();
  return (
    <SegmentedControl
      label={t('navigation.liveTv')}
      options={[
        { value: 'channels', label: t('playerControls.channels'), icon: 'guide' },
        { value: 'epgGrid', label: t('playerControls.epgGrid'), icon: 'all' },
      ]}
      value={mode}
      onChange={onChange}
    />
  );
}
