import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { TvFocusable } from '#kit/focus/tv_focusable.tsx';
import { InitialsAvatar } from '#kit/images/initials_avatar.tsx';
import { useKit } from '#kit/kit_services.ts';
import { useTvScaleFactor } from '#kit/layout/tv_scale.ts';
import { Spinner } from '#kit/motion/spinner.tsx';
import { useBackInterceptor } from '#kit/navigation/route_context.ts';
import { NoticePage } from '#kit/pages/notice_page.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import { useProfiles } from '../profile_services.ts';
import styles from './profile_selection.module.css';

/** Asks who is watching. */
export function ProfileSelection({ onChosen }: { onChosen: (id: string) => void }) {
  const { t } = useTranslation();
  const { profiles } = useProfiles();
  const { isTvDevice } = useKit().device;
  const scale = useTvScaleFactor();
  const list = useNotifier(profiles, (p) => p.profileList);
  const hasError = useNotifier(profiles, (p) => p.hasError);
  useEffect(() => {
    if (profiles.profileList.length === 0) void profiles.bootstrap();
  }, [profiles]);
  const active = useNotifier(profiles, (p) => p.active);
  // Nobody has to change: whoever was watching goes on.
  useBackInterceptor(() => {
    if (active) onChosen(active.id);
    return true;
  }, !!active);
  const retry = { label: t('common.retry'), onPress: () => void profiles.bootstrap() };
  return (
    <NoticePage
      glyph="account"
      title={t('profiles.whoIsWatching')}
      {...(hasError && { text: t('errors.connectionRetry') })}
      actions={hasError ? [retry] : []}
    >
      {list.length === 0 && !hasError && <Spinner size={32} label={t('common.loading')} />}
      {!hasError && (
        <div className={styles.profiles}>
          {list.map(({ id, name, avatarUrl }) => (
            <TvFocusable
              key={id}
              label={name}
              cornerRadius={20}
              autofocus={id === active?.id}
              onActivate={() => onChosen(id)}
            >
              {(focused) => (
                <span className={styles.profile} data-focused={(focused && isTvDevice) || undefined}>
                  <InitialsAvatar name={name} address={avatarUrl} size={84 * scale} />
                  <strong dir="auto">{name}</strong>
                </span>
              )}
            </TvFocusable>
          ))}
        </div>
      )}
    </NoticePage>
  );
}
