export default {
  whereToWatch: 'Dónde verlo',
  broadcastNotAnnounced: 'Aún no se ha anunciado la emisión',
  availableCount: '{{available}} de {{total}} disponibles',
};
