export default {
  whereToWatch: 'Où regarder',
  broadcastNotAnnounced: 'Diffuseur pas encore annoncé',
  availableCount: '{{available}} sur {{total}} disponibles',
};
