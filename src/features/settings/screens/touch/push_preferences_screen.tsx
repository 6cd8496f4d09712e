/*
 * Shows one switch per kind of push alert, once the stored preferences have been fetched. Each
 * switch then keeps its own state: a tap shows at once, the save is queued behind earlier saves of
 * the same switch, and the response replaces the tapped value.
 */
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Latest } from '#core/latest.ts';
import { Turns } from '#core/turns.ts';
import { type PushAlert, type PushPreferences, usePreferences } from '#features/preferences';
import { SwitchRow } from '#kit/controls/choices.tsx';
import { RowGroup, RowPage } from '#kit/controls/rows.tsx';
import { Spinner } from '#kit/motion/spinner.tsx';
import { useOffer } from '#kit/use_offer.ts';
import { useSettings } from '../../settings_services.ts';
import { useFeatureUsed } from '../use_feature_used.ts';

const ROWS = [
  { alert: 'pushPlaylistAlerts', icon: 'warning', accent: '#ef4444' },
  { alert: 'pushContentAlerts', icon: 'contentNotifications', accent: '#3b82f6' },
  { alert: 'pushMatchAlerts', icon: 'football', accent: '#22c55e' },
] as const;

export function PushPreferencesScreen() {
  const { pushPreferences } = usePreferences();
  // Null means not fetched yet. The switches must not mount before that, because each takes its
  // initial value on its first render only.
  const [loaded, setLoaded] = useState<PushPreferences | null>(null);
  // Without this offer the match alert row is filtered out.
  const hasMatches = useOffer('matches');
  useFeatureUsed('notifications');
  useEffect(() => void pushPreferences.getPreferences().then(setLoaded), [pushPreferences]);
  if (!loaded)
    return (
      <RowPage>
        <Spinner size={24} />
      </RowPage>
    );
  return (
    <RowPage>
      <RowGroup>
        {ROWS.filter(({ alert }) => hasMatches || alert !== 'pushMatchAlerts').map((row) => (
          <AlertSwitch key={row.alert} row={row} initial={loaded[row.alert]} />
        ))}
      </RowGroup>
    </RowPage>
  );
}

function AlertSwitch({ row, initial }: { row: (typeof ROWS)[number]; initial: boolean }) {
  const { t } = useTranslation();
  const [value, change] = useAlertPreference(row.alert, initial);
  return (
    <SwitchRow
      label={t(`settings.${row.alert}`)}
      detail={t(`settings.${row.alert}Desc`)}
      icon={row.icon}
      iconColour={row.accent}
      value={value}
      onChange={(next) => void change(next)}
    />
  );
}

/**
 * The switch moves at once. Only the response to its latest change settles it, on the
 * last value that was stored.
 */
function useAlertPreference(alert: PushAlert, initial: boolean) {
  const { pushPreferences } = usePreferences();
  const { pushPermission } = useSettings();
  const [stored, setStored] = useState(initial);
  // The tapped value while its save is under way, null otherwise. False is a real value here,
  // hence the ?? in the returned pair.
  const [wanted, setWanted] = useState<boolean | null>(null);
  const [requests] = useState(() => new Latest());
  const [turns] = useState(() => new Turns());
  const change = async (value: boolean) => {
    const request = requests.next();
    setWanted(value);
    // Turning an alert on also brings up the permission request. It is not awaited, so the save
    // does not depend on the answer.
    if (value) void pushPermission.maybeShow({ force: true });
    // Changes of one switch are sent in order, so the backend keeps the last one.
    const saved = await turns.take(alert, () => pushPreferences.updatePreferences({ [alert]: value }));
    // A falsy result leaves stored alone, so the switch falls back to the last value that was
    // saved.
    if (saved) setStored(saved[alert]);
    // Tapping on, then off quickly: the first response sets stored to on, but its request is no
    // longer current, so wanted keeps showing off until the second response arrives.
    if (request.isCurrent) setWanted(null);
  };
  return [wanted ?? stored, change] as const;
}
