const languageInvite = {
  title: 'Korvello em português?',
  body: 'O seu dispositivo está em português, e o Korvello também o fala.',
  accept: 'Mudar para português',
  decline: 'Não, obrigado',
};
export default languageInvite;
