export default {
  availableTitle: 'Há uma nova versão',
  firetvHint: 'Abra o aplicativo Downloader neste dispositivo e digite o código {{code}}.',
  requiredBody:
    'Esta versão não funciona mais com nossos serviços. Atualize o Korvello para continuar assistindo.',
  requiredTitle: 'Hora de atualizar',
  updateNow: 'Atualizar',
};
