import { useTranslation } from 'react-i18next';
import { NoticePage } from '../../../../ui/kit/pages/notice_page.tsx';
import { useNotifier } from '../../../../ui/kit/use_notifier.ts';
import { useProfiles } from '../../profile_services.ts';

/** Asks who is watching, for an account with several profiles and no choice yet. */
export function ProfileSelection({ onChosen }: { onChosen: () => void }) {
  const { t } = useTranslation();
  const { profiles } = useProfiles();
  const list = useNotifier(profiles, (p) => p.profileList);
  return (
    <NoticePage
      glyph="account"
      title={t('profiles.whoIsWatching')}
      actions={list.map(({ id, name }) => ({
        label: name,
        onPress: () => void profiles.commitActiveProfile(id).then(onChosen),
      }))}
    />
  );
}
