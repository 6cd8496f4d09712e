/**
 * Words an available update apart from a required one. On Fire TV, `{{code}}` is typed into
 * Downloader.
 */
export default {
  availableTitle: 'Há uma nova versão',
  firetvHint: 'Abra a aplicação Downloader neste dispositivo e introduza o código {{code}}.',
  requiredBody:
    'Esta versão já não funciona com os nossos serviços. Atualize o Korvello para continuar a ver.',
  requiredTitle: 'Está na hora de atualizar',
  updateNow: 'Atualizar',
};
