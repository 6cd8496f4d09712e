import type { ComponentProps } from 'react';
import { useTranslation } from 'react-i18next';
import { EXAMPLE_LINKS } from '../../services/diagnosis/diagnosis_message.ts';
import type { PlaylistType } from '../../services/playlist.ts';
import { ADDRESS_LABELS } from '../playlist_kind_names.ts';
import { PlaylistField } from './playlist_field.tsx';

/** The full M3U example would not fit into the field. */
const EXAMPLES = { ...EXAMPLE_LINKS, m3u: 'http://server.example/get.php?…' };
/** The same in every language. */
const MAC_EXAMPLE = '00:1A:79:XX:XX:XX';

/** Where a playlist comes from: its address and, by kind, the login. */
export function PlaylistKindFields({
  type,
  field,
  lastAction,
}: {
  type: PlaylistType;
  field: (
    name: 'link' | 'username' | 'password' | 'macAddress',
  ) => Omit<ComponentProps<typeof PlaylistField>, 'label' | 'hint' | 'action'>;
  /** The Enter key's action in the last field. */
  lastAction: 'next' | 'done';
}) {
  const { t } = useTranslation();
  return (
    <>
      <PlaylistField
        {...field('link')}
        type="address"
        label={t(ADDRESS_LABELS[type])}
        hint={EXAMPLES[type]}
        action={type === 'm3u' ? lastAction : 'next'}
      />
      {type === 'xtream' && (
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
      {type === 'macPortal' && (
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
