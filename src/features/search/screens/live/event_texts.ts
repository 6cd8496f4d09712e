import type { TFunction } from 'i18next';
import { localizedText, type SportsEvent, sportLabelKey } from '#features/agenda';
import { formatLine } from '#kit/theme/formats.ts';

export const competitionOf = (event: SportsEvent, language: string) =>
  localizedText(event, language, 'competition') ?? event.competitionLabel;

/** The competition and its round, or else the sport. */
export const matchLine = (t: TFunction, event: SportsEvent, language: string) =>
  formatLine([competitionOf(event, language), localizedText(event, language, 'detail')]) ||
  t(sportLabelKey(event.sport));

/** The sport and the competition, without saying the sport twice. */
export function sportLine(t: TFunction, event: SportsEvent, language: string) {
  const sport = t(sportLabelKey(event.sport));
  const competition = competitionOf(event, language);
  return competition?.toLowerCase().startsWith(sport.toLowerCase())
    ? competition
    : formatLine([sport, competition]);
}
