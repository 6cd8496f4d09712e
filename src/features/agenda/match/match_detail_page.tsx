import { useEffect } from 'react';
import { useKit } from '#kit/kit_services.ts';
import { fadeRoute } from '#kit/navigation/routes.tsx';
import type { ScreenContext } from '#kit/screen_context.ts';
import { TrackedScreen } from '#kit/tracked_screen.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import { useAgenda } from '../agenda_services.ts';
import type { CalendarEvent } from '../data/calendar/calendar_event.ts';
import { MatchDetailView, type MatchDetailViewProps } from './touch/match_detail_view.tsx';
import { TvMatchDetailScreen } from './tv/tv_match_detail_screen.tsx';
import { useCalendarEntry, useCurrentEntry } from './use_match.ts';

type MatchDetailPageProps = Omit<MatchDetailViewProps, 'layout' | 'zone'>;

export async function openMatchDetailPage(screen: ScreenContext, props: MatchDetailPageProps) {
  await screen.navigator.push(<AgendaMatchPage {...props} />, fadeRoute);
}

/** Opens the same page for a match that Next Up lists. */
export async function openCalendarMatchPage(screen: ScreenContext, event: CalendarEvent) {
  await screen.navigator.push(<CalendarMatchPage event={event} />, fadeRoute);
}

const AgendaMatchPage = (props: MatchDetailPageProps) => (
  <MatchDetailPage {...props} entry={useCurrentEntry(props.entry)} />
);

function CalendarMatchPage({ event }: { event: CalendarEvent }) {
  const zone = useNotifier(useAgenda().calendar, (calendar) => calendar.zone);
  return <MatchDetailPage entry={useCalendarEntry(event)} zone={zone} />;
}

function MatchDetailPage(props: Omit<MatchDetailViewProps, 'layout'>) {
  const { featureUsage } = useAgenda();
  useEffect(() => void featureUsage.markFeatureUsed('matchSheet'), [featureUsage]);
  if (useKit().device.isTvDevice) return <TvMatchDetailScreen {...props} />;
  return (
    <TrackedScreen name="match_detail">
      <MatchDetailView {...props} layout="screen" />
    </TrackedScreen>
  );
}
