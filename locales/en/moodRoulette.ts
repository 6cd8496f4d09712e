/**
 * Supplies the English texts for suggestions based on a mood. The thinking group holds the
 * progress phrases for the wait, and the rest labels the results or explains why there are none.
 * An empty result and a failed load have different messages, because other words help just in the
 * first case. When the waiting time is known, rateLimitedCountdown can show it: 5 gives "Trying
 * again in 5 s."
 */
const moodRoulette = {
  thinking: {
    analyzing: 'AI is analyzing your mood...',
    exploring: 'Exploring world catalogs...',
    gems: 'Searching for hidden gems...',
    matching: 'Matching with your playlists...',
    curating: 'Curating personalized picks...',
    preparing: 'Preparing your selection...',
    almost: 'Almost ready...',
  },
  changeMood: 'Change the wish',
  reroll: 'Other ideas',
  retry: 'Try again',
  noResults: 'Nothing fits this wish. Try other words.',
  timeout: 'The suggestions could not be loaded.',
  rateLimited: 'Too many requests. One moment…',
  rateLimitedCountdown: 'Too many requests. Trying again in {{seconds}} s.',
  availableInPlaylist: 'Available in your playlist',
  notInPlaylist: 'Not in your playlist',
  inYourPlaylist: 'In your playlist',
  openTitle: 'Open this title',
  seriesBadge: 'Series',
  intensity: 'Intensity',
  humor: 'Humour',
  complexity: 'Complexity',
  letsGo: 'Let’s go',
} as const;
export default moodRoulette;

declare module 'i18next' {
  interface Texts {
    moodRoulette: typeof moodRoulette;
  }
}
