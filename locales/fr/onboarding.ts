export default {
  continue: 'Continuer',
  getStarted: 'Commencer',
  language: 'Langue',
  s1Body:
    'Toute votre télévision au même endroit : chaînes en direct, films et séries de votre propre playlist.',
  s2Body:
    'Films et séries triés selon vos goûts, avec bandes-annonces, acteurs et la meilleure version de chacun.',
  s2Title: 'Trouvez ce qui vous plaît',
  s3Body: 'Le programme du jour, les matchs de vos équipes, et un rappel avant le coup d’envoi.',
  s3Title: 'Ne manquez aucun moment',
  s4Body: 'Commencez sur le téléphone et continuez sur le téléviseur. Chacun à la maison a son profil.',
  s4Title: 'Sur tous vos écrans',
  skip: 'Passer',
  welcome: 'Bienvenue sur Korvello',
};
