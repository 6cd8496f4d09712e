export default {
  availableTitle: 'Une nouvelle version est là',
  firetvHint: 'Ouvrez l’application Downloader sur cet appareil et saisissez le code {{code}}.',
  requiredBody: 'Cette version ne fonctionne plus avec nos services. Mettez Korvello à jour pour continuer.',
  requiredTitle: 'Une mise à jour s’impose',
  updateNow: 'Mettre à jour',
};
