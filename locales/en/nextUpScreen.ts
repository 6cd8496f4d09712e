/**
 * Supplies the English texts of the agenda: day headings, filters, the month view, empty states
 * and event kinds. Day headings are stored in capitals, so no styling is needed for that. With
 * count 1, daysLeft reads "IN 1 DAY", and with 4 "IN 4 DAYS". The liveBadge key has no suffixed
 * forms; i18next then falls back to the plain key, which reads well for any number.
 */
const nextUpScreen = {
  today: 'TODAY',
  tomorrow: 'TOMORROW',
  yesterday: 'YESTERDAY',
  daysLeft_one: 'IN {{count}} DAY',
  daysLeft_other: 'IN {{count}} DAYS',
  alsoToday: 'Also that day',
  upcomingEvents: 'Your upcoming matches and releases',
  liveBadge: '{{count}} live',
  events_one: '{{count}} event',
  events_other: '{{count}} events',
  filterAll: 'All',
  filterSports: 'Sports',
  filterVod: 'Films & series',
  monthView: 'Month view',
  previousMonth: 'Previous month',
  nextMonth: 'Next month',
  noEventsForFilter: 'No events for this filter',
  noEventsForDay: 'Nothing planned for this day',
  noEvents: 'Nothing coming up',
  syncToGetMatches: 'Sync to get the next matches and releases of your favourites.',
  sync: 'Sync',
  addFavorites: 'Add your favourites',
  useStarIcon: 'Choose teams, series and actors, and their next dates appear here.',
  addTeams: 'Add teams',
  error: 'Your agenda could not be loaded',
  retry: 'Try again',
  kindMatch: 'Match',
  kindStar: 'Star',
  kindEvent: 'Event',
} as const;
export default nextUpScreen;

declare module 'i18next' {
  interface Texts {
    nextUpScreen: typeof nextUpScreen;
  }
}
