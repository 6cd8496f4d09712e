export default {
  noDevices: 'Aucun appareil pour l’instant',
  now: 'Actif',
};
