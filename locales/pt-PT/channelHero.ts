export default {
  whereToWatch: 'Onde ver',
  broadcastNotAnnounced: 'Transmissão ainda não anunciada',
  availableCount: '{{available}} de {{total}} disponíveis',
};
