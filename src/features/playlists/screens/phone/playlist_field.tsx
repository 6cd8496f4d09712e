import { useTranslation } from 'react-i18next';
import {
  FormPasswordField,
  FormTextField,
  type FormTextFieldProps,
} from '../../../../ui/kit/input/form_text_field.tsx';
import styles from './playlist_field.module.css';

/** One field of a playlist, with its name above and what is wrong with it below. */
export function PlaylistField({
  label,
  fault,
  note,
  type,
  ...field
}: Omit<FormTextFieldProps, 'label' | 'invalid'> & {
  label: string;
  fault?: string | undefined;
  note?: string | undefined;
}) {
  const shown = { ...field, label, invalid: !!fault };
  return (
    <div className={styles.field}>
      <span aria-hidden>{label}</span>
      {type === 'password' ? (
        <FormPasswordField {...shown} />
      ) : (
        <FormTextField {...shown} {...(type && { type })} />
      )}
      {fault ? (
        <p className={styles.fault} role="alert">
          {fault}
        </p>
      ) : (
        note && <p>{note}</p>
      )}
    </div>
  );
}

/** What a MAC address looks like, the same in every language. */
export const MAC_EXAMPLE = '00:1A:79:XX:XX:XX';

/** The names of the three kinds are brands: they read the same everywhere. */
export const TYPE_NAMES = { xtream: 'Xtream', m3u: 'M3U', macPortal: 'MAC' } as const;

export function useAddressLabels() {
  const { t } = useTranslation();
  return {
    xtream: t('addPlaylist.server'),
    m3u: t('addPlaylist.m3uUrl'),
    macPortal: t('addPlaylist.portalUrl'),
  };
}
