import { useTranslation } from 'react-i18next';
import { IconButton } from '#kit/controls/icon_button.tsx';
import { useKit } from '#kit/kit_services.ts';
import { useRoute } from '#kit/navigation/route_context.ts';
import { fadeRoute } from '#kit/navigation/routes.tsx';
import type { ScreenContext } from '#kit/screen_context.ts';
import styles from './touch/match_detail.module.css';
import { MatchDetailView, type MatchDetailViewProps } from './touch/match_detail_view.tsx';
import { TvMatchDetailScreen } from './tv/tv_match_detail_screen.tsx';
import { useCurrentEntry } from './use_match.ts';

type MatchDetailPageProps = Omit<MatchDetailViewProps, 'layout'>;

export async function openMatchDetailPage(screen: ScreenContext, props: MatchDetailPageProps) {
  await screen.navigator.push(<MatchDetailPage {...props} />, fadeRoute);
}

function MatchDetailPage(props: MatchDetailPageProps) {
  const { t } = useTranslation();
  const route = useRoute();
  const entry = useCurrentEntry(props.entry);
  if (useKit().device.isTvDevice) return <TvMatchDetailScreen entry={entry} />;
  return (
    <div className={styles.page}>
      <MatchDetailView {...props} entry={entry} layout="screen" />
      <div className={styles.back}>
        <IconButton glyph="back" label={t('common.back')} onPress={() => route.close()} filled />
      </div>
    </div>
  );
}
