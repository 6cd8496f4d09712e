export default {
  and: ' y la ',
  backToLogin: 'Volver al inicio de sesión',
  checkYourEmail: 'Revisa tu bandeja de entrada',
  emailResentSuccess: 'El correo se ha reenviado',
  errorSending: 'No se ha podido enviar el correo. Inténtalo de nuevo.',
  iAcceptThe: 'Acepto las ',
  privacyPolicy: 'política de privacidad',
  resendEmail: 'Reenviar el correo',
  termsOfService: 'condiciones de uso',
  verificationEmailSent: 'Hemos enviado un enlace a {{email}}. Ábrelo en este dispositivo para empezar.',
};
