const languageInvite = {
  title: 'Korvello em português?',
  body: 'Seu dispositivo está em português, e o Korvello também fala a língua.',
  accept: 'Mudar para português',
  decline: 'Não, obrigado',
};
export default languageInvite;
