/**
 * Supplies the line-up labels for a match, including paired texts for opening and closing a list.
 * The key final_ has to be looked up with its underscore.
 */
const lineups = {
  compositions: 'Line-ups',
  probable: 'Probable',
  official: 'Official',
  final_: 'Final',
  notYetAnnounced: 'Line-ups not announced yet',
  seeAllStarters: 'See all starters',
  seeLess: 'See less',
  showSubstitutes: 'Show substitutes',
  hideSubstitutes: 'Hide substitutes',
} as const;
export default lineups;

declare module 'i18next' {
  interface Texts {
    lineups: typeof lineups;
  }
}
