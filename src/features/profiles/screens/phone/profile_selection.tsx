import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { Spinner } from '../../../../ui/kit/motion/spinner.tsx';
import { useBackInterceptor } from '../../../../ui/kit/navigation/route_context.ts';
import { NoticePage } from '../../../../ui/kit/pages/notice_page.tsx';
import { useNotifier } from '../../../../ui/kit/use_notifier.ts';
import { useProfiles } from '../../profile_services.ts';

/** Asks who is watching. */
export function ProfileSelection({ onChosen }: { onChosen: (id: string) => void }) {
  const { t } = useTranslation();
  const { profiles } = useProfiles();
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
  const choices = list.map(({ id, name }) => ({ label: name, onPress: () => onChosen(id) }));
  return (
    <NoticePage
      glyph="account"
      title={t('profiles.whoIsWatching')}
      {...(hasError && { text: t('errors.connectionRetry') })}
      actions={hasError ? [retry] : choices}
    >
      {list.length === 0 && !hasError && <Spinner size={32} label={t('common.loading')} />}
    </NoticePage>
  );
}
