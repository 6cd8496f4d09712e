import { useTranslation } from 'react-i18next';
import { useNotifier } from '#kit/use_notifier.ts';
import { cleanCategoryName } from '#text/category_merging.ts';
import { useChannelHealth } from '../channel_health_services.ts';

/** Returns what a category is called on screen, as in Live TV. The service's calls need the provider's name. */
export function useCategoryName() {
  const { t } = useTranslation();
  const { overview } = useChannelHealth().channelHealth;
  const shownNames = useNotifier(overview, ({ value }) => value?.shownNames);
  return (name: string) =>
    // Channels of an M3U list need no category. The backend then names it with a dash.
    /^[\s-]*$/.test(name)
      ? t('discovery.explorer.otherChannels')
      : (shownNames?.get(name) ?? cleanCategoryName(name));
}
