export default {
  title: 'Découvrir Korvello',
  triedLabel: 'Fonctions essayées',
  progress: '{{done}} sur {{total}}',
  newBadge: 'Nouveau',
  tried: 'Essayé',
  actionSet: 'Régler',
  actionCreate: 'Créer',
  actionSee: 'Voir',
  actionTry: 'Essayer',
  area: {
    sources: 'Compte et playlists',
    discover: 'Trouver quoi regarder',
    watch: 'Films et séries',
    live: 'TV en direct',
    player: 'Lecteur',
    alerts: 'Sport et alertes',
  },
};
