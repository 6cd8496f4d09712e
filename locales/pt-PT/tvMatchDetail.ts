/**
 * A single Portuguese label, for the line-ups of a match.
 */
export default {
  lineups: 'Formações',
};
