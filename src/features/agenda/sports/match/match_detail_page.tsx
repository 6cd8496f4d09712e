import { useTranslation } from 'react-i18next';
import { IconButton } from '#kit/controls/icon_button.tsx';
import { useKit } from '#kit/kit_services.ts';
import { useRoute } from '#kit/navigation/route_context.ts';
import { fadeRoute } from '#kit/navigation/routes.tsx';
import type { ScreenContext } from '#kit/screen_context.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import { agendaEntries } from '../data/records.ts';
import { useSports } from '../sports_services.ts';
import { TvMatchDetailScreen } from '../tv/tv_match_detail_screen.tsx';
import styles from './match_detail.module.css';
import { MatchDetailView, type MatchDetailViewProps } from './match_detail_view.tsx';

type MatchDetailPageProps = Omit<MatchDetailViewProps, 'layout'>;

export async function openMatchDetailPage(screen: ScreenContext, props: MatchDetailPageProps) {
  await screen.navigator.push(<MatchDetailPage {...props} />, fadeRoute);
}

/** It follows the agenda, so that a new score shows while it is open. */
function MatchDetailPage(props: MatchDetailPageProps) {
  const { t } = useTranslation();
  const route = useRoute();
  const current = useNotifier(useSports().agendaTab, ({ state }) =>
    agendaEntries(state.kind === 'ready' ? state.value : null).find(
      ({ event }) => event.id === props.entry.event.id,
    ),
  );
  if (useKit().device.isTvDevice) return <TvMatchDetailScreen entry={props.entry} />;
  return (
    <div className={styles.page}>
      <MatchDetailView {...props} entry={current ?? props.entry} layout="screen" />
      <div className={styles.back}>
        <IconButton glyph="back" label={t('common.back')} onPress={() => route.close()} filled />
      </div>
    </div>
  );
}
