import type { Incident } from './check_history.ts';

const REASONS = {
  en: { unreachable: 'The server did not answer', refused: 'The server refused the account' },
  fr: { unreachable: 'Le serveur n’a pas répondu', refused: 'Le serveur a refusé le compte' },
  es: { unreachable: 'El servidor no respondió', refused: 'El servidor rechazó la cuenta' },
  pt: { unreachable: 'O servidor não respondeu', refused: 'O servidor recusou a conta' },
  ar: { unreachable: 'لم يستجب الخادم', refused: 'رفض الخادم الحساب' },
};
type Language = keyof typeof REASONS;

export const languageOf = (acceptLanguage = '') =>
  (Object.keys(REASONS) as Language[]).find((language) => acceptLanguage.startsWith(language)) ?? 'en';

/** "45s", "12min", "3h 5min" */
export function durationText(ms: number) {
  if (ms > 0 && ms < 59_500) return `${Math.max(1, Math.round(ms / 1000))}s`;
  const minutes = Math.round(ms / 60_000);
  if (minutes < 60) return `${minutes}min`;
  return `${Math.floor(minutes / 60)}h${minutes % 60 > 0 ? ` ${minutes % 60}min` : ''}`;
}

/** Clients show these texts as they are. The backend runs on the viewer's machine, so its time zone is theirs. */
export function describeIncident({ start, end, failure, isOngoing }: Incident, language: Language) {
  const clock = new Intl.DateTimeFormat(language, { timeStyle: 'short', hourCycle: 'h23' });
  return {
    date: new Intl.DateTimeFormat(language, { day: 'numeric', month: 'short' }).format(start),
    startTime: clock.format(start),
    endTime: isOngoing ? '…' : clock.format(end),
    duration: durationText(Math.max(1, end - start)),
    reason: REASONS[language][failure === 'unreachable' ? 'unreachable' : 'refused'],
    impact: 'total',
    isOngoing,
  };
}
