/*
 * Draws an uptime history as a strip of bars with a tooltip for the selected one. The strip
 * handles the pointer as a whole: the position is converted to an index, the index is kept in
 * state, and the tooltip is derived from it. Leaving the strip starts a timer that clears the
 * selection, and selecting a bar again cancels it.
 */
import type { ParseKeysWithoutVariables } from 'i18next';
import { type PointerEvent, useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useFormats } from '#kit/theme/formats.ts';
import type { UptimeHistory, UptimePoint } from '../../records/health.ts';
import styles from './status_history_bars.module.css';

/**
 * Milliseconds the tooltip remains after the pointer has left, which gives time to read it after a
 * touch.
 */
const TOOLTIP_MS = 2000;
/**
 * The keys are matched exactly, in upper case. Another status gets the unknown colour, and its
 * tooltip says that no data is available instead of showing figures.
 */
const STATUSES = new Map<string, { colour: string; label: ParseKeysWithoutVariables }>([
  ['ONLINE', { colour: '#06d6a0', label: 'monitoring.online' }],
  ['WARNING', { colour: '#ffb627', label: 'monitoring.statusUnstable' }],
  ['OFFLINE', { colour: '#ef476f', label: 'monitoring.offline' }],
  ['MAINTENANCE', { colour: '#00b4d8', label: 'common.maintenance' }],
]);
const UNKNOWN_COLOUR = '#4a4e6b';

/** One bar per measuring point, coloured by its status. Touching or pointing at a bar shows its figures. */
export function StatusHistoryBars({ history: { dataPoints } }: { history: UptimeHistory }) {
  const { t } = useTranslation();
  const { formatDateLocalized } = useFormats();
  const [selectedIndex, setSelectedIndex] = useState<number | null>(null);
  // Kept in a ref because the timer must survive renders without causing one.
  const removal = useRef<ReturnType<typeof setTimeout>>(undefined);
  // Clears a pending timer on unmount, so that it does not set state on a component that is gone.
  useEffect(() => () => clearTimeout(removal.current), []);
  const count = dataPoints.length;
  const [first] = dataPoints;
  // This early return has to stay below the hooks, which must run in the same order on each
  // render.
  if (!first) return <p className={styles.empty}>{t('monitoring.noDataAvailable')}</p>;

  const select = ({ clientX, currentTarget }: PointerEvent) => {
    const { left, width } = currentTarget.getBoundingClientRect();
    // On a strip 280 wide with 7 points, a pointer 130 from the left gives 130 / 280 * 7 = 3.25,
    // so index 3.
    const index = Math.floor(((clientX - left) / width) * count);
    // The exact right edge gives index 7 of 7, which has no point. Such a position leaves the
    // earlier selection and its timer as they are.
    if (!dataPoints[index]) return;
    clearTimeout(removal.current);
    setSelectedIndex(index);
  };
  const planRemoval = () => {
    clearTimeout(removal.current);
    removal.current = setTimeout(() => setSelectedIndex(null), TOOLTIP_MS);
  };
  const dayOf = ({ timestamp }: UptimePoint) => formatDateLocalized('d/MM', new Date(timestamp));
  // An index kept from a longer history may have no point in a new one. It then yields undefined
  // and no tooltip is drawn.
  const selected = selectedIndex === null ? undefined : dataPoints[selectedIndex];
  // Gaps shrink as bars multiply: 60 points get a gap of 1. The tooltip is aimed at the middle of
  // its bar, so index 3 of 7 gives 100 * 3.5 / 7 = 50 percent. Timestamps are the keys and must be
  // unique.
  return (
    <div className={styles.history} dir="ltr">
      <div
        className={styles.strip}
        role="img"
        aria-label={t('monitoring.uptime')}
        style={{ gap: count > 100 ? 0.5 : count > 50 ? 1 : 2 }}
        onPointerDown={select}
        onPointerMove={select}
        onPointerLeave={planRemoval}
      >
        {dataPoints.map((point) => (
          <i
            key={point.timestamp}
            data-selected={point === selected || undefined}
            style={{ background: STATUSES.get(point.status)?.colour ?? UNKNOWN_COLOUR }}
          />
        ))}
      </div>
      <p className={styles.labels}>
        <span>{dayOf(first)}</span>
        {count > 5 && <span>{dayOf(dataPoints[count >> 1]!)}</span>}
        <b>{t('monitoring.today')}</b>
      </p>
      {selected && <Tooltip point={selected} percent={(100 * (selectedIndex! + 0.5)) / count} />}
    </div>
  );
}

function Tooltip({ point, percent }: { point: UptimePoint; percent: number }) {
  const { t } = useTranslation();
  const { formatDateLocalized, formatDecimal } = useFormats();
  const status = STATUSES.get(point.status);
  return (
    <div role="tooltip" className={styles.tooltip} style={{ '--at': `${percent}%` }}>
      <small dir="auto">{formatDateLocalized('EEE d MMM, HH:mm', new Date(point.timestamp))}</small>
      {status ? (
        <p>
          <span style={{ color: status.colour }}>{t(status.label)}</span>
          <b>{formatDecimal(point.uptime)}%</b>
          <small>{point.responseTime}ms</small>
        </p>
      ) : (
        <p>{t('monitoring.noDataAvailable')}</p>
      )}
    </div>
  );
}
