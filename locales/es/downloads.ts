export default {
  settingsTitle: 'Descargas',
  settingsSubtitle: 'Dónde y cómo se guardan las películas',
};
