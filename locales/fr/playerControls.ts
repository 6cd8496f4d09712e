export default {
  cancel: 'Annuler',
  play: 'Lire',
  pause: 'Pause',
  close: 'Fermer le lecteur',
  back: 'Retour',
  playbackError: 'Lecture impossible pour le moment.',
  aspectFit: 'Image entière',
  aspectCover: 'Plein écran',
  smallWindow: 'Petite fenêtre',
  goLive: 'Revenir au direct',
  introSlow: 'Le démarrage est plus long que d’habitude…',
  introStartLighter: 'Démarrer en {{target}}',
};
