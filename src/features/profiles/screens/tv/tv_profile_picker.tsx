/*
 * Lays out the profile picker for a remote control, with focusable tiles and the main profile in
 * front. The shared hook supplies the list, the loading state and the selection, and the add and
 * manage dialogs work on the same store, so their changes come back through that list. While a
 * profile is selected, adding and managing are ignored here, and a repeated choice is stopped in
 * the hook. After an addition the focus moves to the new tile.
 */
import { type ReactNode, useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useFocusNode } from '#kit/focus/focus_node.ts';
import { TvFocusable, type TvFocusableProps } from '#kit/focus/tv_focusable.tsx';
import { tvScaled, useTvScaleFactor } from '#kit/layout/tv_scale.ts';
import { Spinner } from '#kit/motion/spinner.tsx';
import { EmptyState } from '#kit/panels/panels.tsx';
import { useScreen } from '#kit/screen_context.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useProfiles } from '../../profile_services.ts';
import { ProfileAvatar } from '../profile_avatar.tsx';
import { MOST_PROFILES, useProfilePicker } from '../use_profile_picker.tsx';
import { addProfileOnTv, manageProfileOnTv } from './tv_profile_management.tsx';
import styles from './tv_profile_picker.module.css';

const AVATAR_RADIUS = 75;

/** OK opens a profile, and a held OK manages it. */
export function TvProfilePicker({ onComplete }: { onComplete: (isSwitched: boolean) => void }) {
  const { t } = useTranslation();
  const { profiles } = useProfiles();
  const screen = useScreen();
  const scale = useTvScaleFactor();
  // `canLeave` is not taken, as this layout draws no back button; the interceptor in the hook
  // deals with going back.
  const { list, isLoading, selectedId, isComplete, select, reload } = useProfilePicker(onComplete);
  // `toSorted` makes a copy, so the store's own array keeps its order. The sort is stable, so the
  // other profiles stay as they were: second, third, main becomes main, second, third.
  const ordered = list.toSorted((a, b) => Number(b.isMain) - Number(a.isMain));
  const flow = { screen, profiles, t };
  const [addedId, setAddedId] = useState<string>();
  const addedTile = useFocusNode();
  // The focus has to be requested in an effect, because the new tile is given the node only in the
  // render that `addedId` causes. A request made directly in `add` would come before that render.
  useEffect(() => {
    if (addedId) addedTile.requestFocus();
  }, [addedId, addedTile]);
  // A cancelled or failed addition stores undefined, for which the effect does nothing.
  const add = async () => setAddedId((await addProfileOnTv(flow))?.id);
  return (
    <div className={styles.page} data-complete={isComplete || undefined}>
      <h1>{t('profiles.whoIsWatching')}</h1>
      {ordered.length > 0 ? (
        <>
          <div className={styles.tiles}>
            {ordered.map((profile, index) => (
              <TvProfileTile
                key={profile.id}
                label={profile.name}
                isMain={profile.isMain}
                autofocus={index === 0}
                focusNode={profile.id === addedId ? addedTile : undefined}
                onActivate={() => void select(profile)}
                onLongPress={() => selectedId ?? void manageProfileOnTv(flow, profile)}
              >
                <ProfileAvatar profile={profile} radius={AVATAR_RADIUS * scale} />
              </TvProfileTile>
            ))}
            {ordered.length < MOST_PROFILES && (
              <TvProfileTile label={t('profiles.addProfile')} onActivate={() => selectedId ?? void add()}>
                <span className={styles.add}>
                  <AppIcon glyph="add" size={tvScaled(56)} />
                </span>
              </TvProfileTile>
            )}
          </div>
          <p className={styles.hint}>{t('profiles.manageHint')}</p>
        </>
      ) : isLoading ? (
        <Spinner size={44 * scale} label={t('common.loading')} />
      ) : (
        <EmptyState
          glyph="cloudOffline"
          text={t('profiles.unableToLoad')}
          actions={[{ label: t('profiles.retry'), onPress: reload }]}
        />
      )}
    </div>
  );
}

/**
 * Apart from the star and the children, all props go to `TvFocusable` as they are. `label` is
 * among them and is read back for the visible text, so the two cannot differ.
 */
const TvProfileTile = ({
  isMain = false,
  children,
  ...focusable
}: Pick<TvFocusableProps, 'autofocus' | 'focusNode' | 'onActivate' | 'onLongPress'> & {
  label: string;
  isMain?: boolean;
  children: ReactNode;
}) => (
  <TvFocusable {...focusable}>
    {(focused) => (
      <div className={styles.tile} data-focused={focused || undefined}>
        <span className={styles.ring}>{children}</span>
        <strong>
          {isMain && <AppIcon glyph="star" size={tvScaled(18)} />}
          <span dir="auto">{focusable.label}</span>
        </strong>
      </div>
    )}
  </TvFocusable>
);
