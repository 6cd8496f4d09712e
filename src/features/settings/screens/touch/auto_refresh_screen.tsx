/*
 * Shows the age of two catalogue caches and lets the viewer refresh at once. The button and the
 * ages do not talk to each other: both listen to `catalogueRefresh`, so a refresh makes the button
 * busy and has each row read its age again. The outcome is reported in a snack bar.
 */
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { catalogueCacheAge, type RefreshBucket } from '#core/storage/catalogue_cache_age.ts';
import { usePlaylists } from '#features/playlists';
import { ActionButton } from '#kit/controls/action_button.tsx';
import { OptionRow } from '#kit/controls/choices.tsx';
import { RowGroup, RowPage } from '#kit/controls/rows.tsx';
import { showSnackBar } from '#kit/overlays/snack_bars.ts';
import { useScreen } from '#kit/screen_context.ts';
import { useFormats } from '#kit/theme/formats.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import { useSettings } from '../../settings_services.ts';

/**
 * `bucket` selects the cache whose age is read; `title` and `interval` are the last parts of keys
 * under `settings.autoRefresh`.
 */
const BUCKETS = [
  { bucket: 'live6h', icon: 'liveTv', title: 'bucketLive', interval: 'every6h' },
  { bucket: 'catalogue12h', icon: 'film', title: 'bucketCatalog', interval: 'every12h' },
] as const;

export function AutoRefreshScreen() {
  const { t } = useTranslation();
  const screen = useScreen();
  const { catalogueRefresh } = usePlaylists();
  // Taken from the shared service and not from local state, so the button does not depend on the
  // refresh having been started here.
  const isRefreshing = useNotifier(catalogueRefresh, (refresh) => refresh.isRefreshingAll);
  const refresh = async () => {
    // `failureKey` is read only after this has finished, so that it belongs to this attempt. A
    // failure stays on the screen for 4 seconds, a success for 2.
    const isDone = await catalogueRefresh.refreshCatalogueNow();
    showSnackBar(screen, t(isDone ? 'settings.autoRefresh.refreshDone' : catalogueRefresh.failureKey), {
      durationMs: isDone ? 2000 : 4000,
      background: '#3d3a50',
    });
  };
  return (
    <RowPage>
      <RowGroup>
        {BUCKETS.map(({ bucket, icon, title, interval }) => (
          <OptionRow
            key={bucket}
            icon={icon}
            iconColour="#06b6d4"
            label={t(`settings.autoRefresh.${title}`)}
            detail={t(`settings.autoRefresh.${interval}`)}
            value={<BucketAge bucket={bucket} />}
          />
        ))}
      </RowGroup>
      <ActionButton
        icon="retry"
        label={t(isRefreshing ? 'settings.autoRefresh.refreshingAll' : 'settings.autoRefresh.refreshNow')}
        busy={isRefreshing}
        onPress={() => void refresh()}
      />
    </RowPage>
  );
}

function BucketAge({ bucket }: { bucket: RefreshBucket }) {
  const { t } = useTranslation();
  const { formatTimeAgo } = useFormats();
  const services = useSettings();
  const { playlists, catalogueRefresh } = usePlaylists();
  // Null when no playlist is active; the age is still asked for.
  const playlistId = useNotifier(playlists, (p) => p.activePlaylist?.id ?? null);
  const refreshState = useNotifier(catalogueRefresh, (refresh) => refresh.state);
  // Undefined until the first read has finished, null if there is no age to show, otherwise
  // milliseconds.
  const [ageMs, setAgeMs] = useState<number | null>();
  // biome-ignore lint/correctness/useExhaustiveDependencies: a refresh changes the age
  useEffect(() => {
    // A failed read counts as no age. The previous age stays visible until the new one arrives,
    // because nothing resets it first.
    void catalogueCacheAge(bucket, playlistId, services).then(setAgeMs, () => setAgeMs(null));
  }, [bucket, playlistId, services, refreshState]);
  // Compared strictly, since an age of 0 is a real value and must reach `formatTimeAgo`.
  if (ageMs === undefined) return null;
  return ageMs === null ? t('settings.autoRefresh.never') : formatTimeAgo(ageMs);
}
