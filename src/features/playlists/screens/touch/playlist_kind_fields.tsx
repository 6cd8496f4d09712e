/*
 * Draws the input fields that a kind of playlist needs, led by that kind's entry in
 * PLAYLIST_KINDS. The values and handlers come from the caller through `field`, while labels,
 * hints, input types and the Enter key's action are set here.
 */
import type { ComponentProps } from 'react';
import { useTranslation } from 'react-i18next';
import type { PlaylistType } from '../../services/playlist.ts';
import { PLAYLIST_KINDS } from '../../services/playlist_kinds.ts';
import { PlaylistField } from './playlist_field.tsx';

/** The same in every language. */
const MAC_EXAMPLE = '00:1A:79:XX:XX:XX';

/** Where a playlist comes from: its address and, by kind, the login. */
export function PlaylistKindFields({
  type,
  field,
  lastAction,
}: {
  type: PlaylistType;
  /**
   * Called once for each field shown. Its props are spread first, so the `type` set below wins
   * over one returned here, and the types keep out the label, hint and action.
   */
  field: (
    name: 'link' | 'username' | 'password' | 'macAddress',
  ) => Omit<ComponentProps<typeof PlaylistField>, 'label' | 'hint' | 'action'>;
  /** The Enter key's action in the last field. */
  lastAction: 'next' | 'done';
}) {
  const { t } = useTranslation();
  // `login` decides both which fields appear and which one is last. If it is empty, the address
  // gets `lastAction`. With 'username' and 'password', the address and username get 'next' and the
  // password gets `lastAction`. The password field depends on 'username' being listed.
  const { addressLabel, exampleLink, shortExample, login } = PLAYLIST_KINDS[type];
  return (
    <>
      <PlaylistField
        {...field('link')}
        type="address"
        label={t(addressLabel)}
        hint={shortExample ?? exampleLink}
        action={login.length === 0 ? lastAction : 'next'}
      />
      {login.includes('username') && (
        <>
          <PlaylistField
            {...field('username')}
            type="login"
            label={t('addPlaylist.identifier')}
            hint={t('addPlaylist.passwordHint')}
            action="next"
          />
          <PlaylistField
            {...field('password')}
            type="password"
            label={t('addPlaylist.password')}
            hint={t('addPlaylist.passwordHint')}
            action={lastAction}
          />
        </>
      )}
      {login.includes('macAddress') && (
        <PlaylistField
          {...field('macAddress')}
          type="code"
          label={t('addPlaylist.macAddress')}
          hint={MAC_EXAMPLE}
          action={lastAction}
        />
      )}
    </>
  );
}
