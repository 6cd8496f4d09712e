const eventCard = {
  ended: 'Ended',
  todayLabel: 'Today',
  tomorrowLabel: 'Tomorrow',
  inDays_one: 'In {{count}} day',
  inDays_other: 'In {{count}} days',
  inWeeks_one: 'In {{count}} week',
  inWeeks_other: 'In {{count}} weeks',
  inMonths_one: 'In {{count}} month',
  inMonths_other: 'In {{count}} months',
  firstHalf: '1st half',
  halfTime: 'Half-time',
  secondHalf: '2nd half',
  extraTime: 'Extra time',
  penalties: 'Penalties',
  inProgress: 'In progress',
  victory: 'Win',
  draw: 'Draw',
  defeat: 'Defeat',
  finished: 'Finished',
  channelAtD2: 'Channel known two days before',
  channelSoonAvailable: 'Channel known soon',
  channelSearching: 'Looking for the channel…',
} as const;
export default eventCard;

declare module 'i18next' {
  interface Texts {
    eventCard: typeof eventCard;
  }
}
