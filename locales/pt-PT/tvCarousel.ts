/**
 * A single Portuguese label, for the hint that leads to details.
 */
export default {
  hintDetails: 'Detalhes',
};
