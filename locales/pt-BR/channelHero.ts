export default {
  whereToWatch: 'Onde assistir',
  broadcastNotAnnounced: 'Transmissão ainda não anunciada',
  availableCount: '{{available}} de {{total}} disponíveis',
};
