/*
 * Draws the phone layout of the profile picker: tiles in a random order, one more tile to add a
 * profile while there is room, and a spinner or a retry panel when the list is empty. The shared
 * hook owns the list, the selection and the way out, while this code adds the haptics, the shuffle
 * and the editor that it pushes. Once a profile is selected, editing and adding are ignored until
 * the hook clears the selection, so that no editor opens over a running switch.
 */
import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { shuffled } from '#core/shuffled.ts';
import { IconButton } from '#kit/controls/icon_button.tsx';
import { useLayoutMetrics } from '#kit/layout/layout_metrics.ts';
import { mediumHaptic, selectionHaptic } from '#kit/motion/haptics.ts';
import { Spinner } from '#kit/motion/spinner.tsx';
import { fadeInRoute } from '#kit/navigation/routes.tsx';
import { EmptyState } from '#kit/panels/panels.tsx';
import { useScreen } from '#kit/screen_context.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import type { Profile } from '../../services/profile.ts';
import { ProfileAvatar, profileColour } from '../profile_avatar.tsx';
import { MOST_PROFILES, useProfilePicker } from '../use_profile_picker.tsx';
import styles from './phone_profile_picker.module.css';
import { type PlaylistChoice, ProfileEditor } from './profile_editor.tsx';

const LONGEST_NAME = 12;

export function PhoneProfilePicker({
  playlists,
  onComplete,
}: {
  playlists: readonly PlaylistChoice[];
  onComplete: (isSwitched: boolean) => void;
}) {
  const { t } = useTranslation();
  const { navigator } = useScreen();
  const { responsiveValue } = useLayoutMetrics();
  const { list, isLoading, canLeave, selectedId, isComplete, select, reload } = useProfilePicker(onComplete);
  const profiles = useShuffledOrder(list);
  const radius = responsiveValue(50, 55, 65);
  // Without a profile the editor opens in its creating mode. The result of the push is not needed,
  // because the list is read from the same store that the editor writes to.
  const edit = (profile?: Profile) =>
    void navigator.push(<ProfileEditor profile={profile} playlists={playlists} />, fadeInRoute);
  const add = () => {
    selectionHaptic();
    edit();
  };
  return (
    <div
      className={styles.page}
      style={{ '--radius': `${radius}px` }}
      data-complete={isComplete || undefined}
    >
      {canLeave && (
        <div className={styles.back}>
          <IconButton glyph="back" label={t('common.back')} onPress={() => navigator.back()} />
        </div>
      )}
      <h1>{t('profiles.whoIsWatching')}</h1>
      {profiles.length > 0 ? (
        <ul className={styles.tiles}>
          {profiles.map((profile, index) => (
            <li key={profile.id} style={{ '--index': index }}>
              <ProfileTile
                profile={profile}
                radius={radius}
                isSelected={profile.id === selectedId}
                onTap={() => {
                  mediumHaptic();
                  void select(profile);
                }}
                onEdit={() => selectedId ?? edit(profile)}
              />
            </li>
          ))}
          {profiles.length < MOST_PROFILES && (
            <li style={{ '--index': profiles.length }}>
              <AddProfileTile radius={radius} onAdd={() => selectedId ?? add()} />
            </li>
          )}
        </ul>
      ) : isLoading ? (
        <Spinner size={32} stroke={2} label={t('common.loading')} />
      ) : (
        <EmptyState
          glyph="cloudOffline"
          text={t('profiles.loadError')}
          actions={[{ label: t('profiles.retry'), onPress: reload }]}
        />
      )}
    </div>
  );
}

/**
 * Only the ids are kept in their random order, so that an edited profile shows its
 * changes and keeps its place.
 */
function useShuffledOrder(profiles: readonly Profile[]) {
  // Sorting and joining the ids gives the memo a key that compares by value. A new array, a
  // renamed profile or another order from the store leaves the key equal, so nothing is shuffled
  // again; an added or removed id changes it, and the whole order is drawn anew.
  const ids = JSON.stringify(profiles.map(({ id }) => id).sort());
  const order = useMemo(() => shuffled<string>(JSON.parse(ids)), [ids]);
  // An id without a profile yields an empty array, which `flatMap` drops, so the result has no
  // holes.
  return order.flatMap((id) => profiles.find((profile) => profile.id === id) ?? []);
}

/**
 * Choosing and editing are sibling buttons, because HTML does not allow a button inside another.
 * The first is labelled with the full name, so a screen reader still gets what the shortened text
 * leaves out.
 */
function ProfileTile({
  profile,
  radius,
  isSelected,
  onTap,
  onEdit,
}: {
  profile: Profile;
  radius: number;
  isSelected: boolean;
  onTap: () => void;
  onEdit: () => void;
}) {
  const { t } = useTranslation();
  // Split by code points, so that cutting never halves a surrogate pair. A name of 12 is shown
  // whole, and one of 13 as its first 12 followed by three dots.
  const letters = [...profile.name];
  return (
    <div
      className={styles.tile}
      style={{ '--colour': profileColour(profile) }}
      data-selected={isSelected || undefined}
    >
      <button type="button" className={styles.choose} aria-label={profile.name} onClick={onTap}>
        <span className={styles.ring}>
          <ProfileAvatar profile={profile} radius={radius} />
        </span>
        <span className={styles.name} dir="auto">
          {letters.length > LONGEST_NAME ? `${letters.slice(0, LONGEST_NAME).join('')}...` : profile.name}
        </span>
      </button>
      <button
        type="button"
        className={styles.edit}
        aria-label={t('profiles.editNamed', { name: profile.name })}
        onClick={onEdit}
      >
        <AppIcon glyph="edit" size={0.3 * radius} />
      </button>
    </div>
  );
}

function AddProfileTile({ radius, onAdd }: { radius: number; onAdd: () => void }) {
  const { t } = useTranslation();
  return (
    <button type="button" className={`${styles.choose} ${styles.add}`} onClick={onAdd}>
      <span className={styles.ring}>
        <AppIcon glyph="add" size={0.7 * radius} />
      </span>
      <span className={styles.name}>{t('profiles.addProfile')}</span>
    </button>
  );
}
