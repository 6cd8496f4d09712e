export default {
  and: ' e a ',
  backToLogin: 'Voltar ao início de sessão',
  checkYourEmail: 'Veja a sua caixa de entrada',
  emailResentSuccess: 'O e-mail foi reenviado',
  errorSending: 'Não foi possível enviar o e-mail. Tente novamente.',
  iAcceptThe: 'Aceito os ',
  privacyPolicy: 'política de privacidade',
  resendEmail: 'Reenviar o e-mail',
  termsOfService: 'termos de utilização',
  verificationEmailSent: 'Enviámos um link para {{email}}. Abra-o neste dispositivo para começar.',
};
