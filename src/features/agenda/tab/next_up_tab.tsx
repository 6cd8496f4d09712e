import { NextUpScreen } from '../pages.ts';
import { useAgendaLoading, useAgendaTick } from './use_agenda_loading.ts';

/** Next Up in the place of an agenda that cannot be shown. It goes as soon as there is one. */
export function NextUpTab({ isActive }: { isActive: boolean }) {
  const { loadStale } = useAgendaLoading('week');
  useAgendaTick(isActive, 'week', []);
  return <NextUpScreen isActive={isActive} onReload={() => void loadStale()} />;
}
