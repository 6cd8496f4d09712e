import { useTranslation } from 'react-i18next';
import { OptionRow } from '#kit/controls/choices.tsx';
import { IconButton } from '#kit/controls/icon_button.tsx';
import { selectionHaptic } from '#kit/motion/haptics.ts';
import { useRoute } from '#kit/navigation/route_context.ts';
import { SheetPanel } from '#kit/overlays/sheet_panel.tsx';
import { showAdaptiveSheet } from '#kit/overlays/show_adaptive_sheet.tsx';
import { useScreen } from '#kit/screen_context.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { CHANNEL_STATUSES } from '../services/records.ts';
import type { ResultFilter } from '../services/scanned_channels.ts';
import { STATUS_COLOURS } from './formats.ts';
import { HealthTextField } from './health_text_field.tsx';
import styles from './views.module.css';

const SORT_OPTIONS = [
  ['name', 'sortByName', 'channelHealth.sortName'],
  ['status', 'sortByStatus', 'channelHealth.sortStatus'],
  ['responseTime', 'sortByLatency', 'channelHealth.sortLatency'],
] as const;

export function ChannelFilterBar({
  filter,
  showUnknown,
  onChange,
}: {
  filter: ResultFilter;
  showUnknown: boolean;
  onChange: (filter: ResultFilter) => void;
}) {
  const { t } = useTranslation();
  const screen = useScreen();
  const chooseOrder = async () => {
    const sortKey = await showAdaptiveSheet<ResultFilter['sortKey']>(
      screen,
      <SortMenu current={filter.sortKey} />,
      { maxWidth: 360 },
    );
    if (sortKey) onChange({ ...filter, sortKey });
  };
  return (
    <div className={styles.filters}>
      <HealthTextField
        value={filter.filterText}
        onChange={(filterText) => onChange({ ...filter, filterText })}
        hint={t('channelHealth.filterPlaceholder')}
      />
      <div className={styles.chips}>
        {[null, ...CHANNEL_STATUSES.filter((status) => showUnknown || status !== 'unknown')].map((status) => (
          <button
            key={status ?? 'all'}
            type="button"
            aria-pressed={status === filter.statusFilter}
            style={{ '--accent': status ? STATUS_COLOURS[status] : 'var(--light-accent-colour)' }}
            onClick={() => {
              selectionHaptic();
              onChange({ ...filter, statusFilter: status === filter.statusFilter ? null : status });
            }}
          >
            {t(`channelHealth.${status ?? 'all'}`)}
          </button>
        ))}
      </div>
      <IconButton glyph="sort" label={t('channelHealth.sort')} onPress={() => void chooseOrder()} />
    </div>
  );
}

function SortMenu({ current }: { current: ResultFilter['sortKey'] }) {
  const { t } = useTranslation();
  const { close } = useRoute();
  return (
    <SheetPanel title={t('channelHealth.sort')}>
      {SORT_OPTIONS.map(([key, icon, label]) => (
        <OptionRow
          key={key}
          icon={icon}
          label={t(label)}
          pressed={key === current}
          trailing={key === current && <AppIcon glyph="check" size={20} colour="var(--accent-colour)" />}
          onPress={() => close(key)}
        />
      ))}
    </SheetPanel>
  );
}
