export default {
  title: 'Saisir sur le téléphone',
  body: 'Scannez le code et collez le message de votre fournisseur.',
  waiting: 'En attente du téléphone…',
  titleHere: 'Saisir dans un navigateur',
  bodyHere: 'Ouvrez cette page dans un navigateur de cet appareil et collez le message de votre fournisseur.',
  waitingHere: 'En attente du navigateur…',
  open: 'Ouvrir la page',
  received: 'Bien reçu',
  error: 'Impossible de créer un code.',
  retry: 'Réessayer',
  incomplete: 'Votre téléphone n’a envoyé aucune adresse. Scannez le nouveau code et réessayez.',
};
