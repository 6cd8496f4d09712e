import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { IconButton } from '#kit/controls/icon_button.tsx';
import { useKit } from '#kit/kit_services.ts';
import { useRoute } from '#kit/navigation/route_context.ts';
import { fadeRoute } from '#kit/navigation/routes.tsx';
import type { ScreenContext } from '#kit/screen_context.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import { type AgendaEntry, agendaEntries } from '../data/records.ts';
import { useSports } from '../sports_services.ts';
import { TvMatchDetailScreen } from '../tv/tv_match_detail_screen.tsx';
import styles from './match_detail.module.css';
import { MatchDetailView, type MatchDetailViewProps } from './match_detail_view.tsx';

type MatchDetailPageProps = Omit<MatchDetailViewProps, 'layout'>;

export async function openMatchDetailPage(screen: ScreenContext, props: MatchDetailPageProps) {
  await screen.navigator.push(<MatchDetailPage {...props} />, fadeRoute);
}

function MatchDetailPage(props: MatchDetailPageProps) {
  const { t } = useTranslation();
  const route = useRoute();
  const entry = useCurrentEntry(props.entry);
  if (useKit().device.isTvDevice) return <TvMatchDetailScreen entry={props.entry} />;
  return (
    <div className={styles.page}>
      <MatchDetailView {...props} entry={entry} layout="screen" />
      <div className={styles.back}>
        <IconButton glyph="back" label={t('common.back')} onPress={() => route.close()} filled />
      </div>
    </div>
  );
}

/** Follows the agenda, so that a new score shows while the page is open. */
function useCurrentEntry(opened: AgendaEntry) {
  const agenda = useNotifier(useSports().agendaTab, ({ state }) =>
    state.kind === 'ready' ? state.value : null,
  );
  // Search opens matches too, and the agenda held by then can be hours older than the entry.
  const [agendaAtOpening] = useState(agenda);
  if (agenda === agendaAtOpening) return opened;
  return agendaEntries(agenda).find(({ event }) => event.id === opened.event.id) ?? opened;
}
