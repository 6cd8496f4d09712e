export default {
  and: ' et la ',
  backToLogin: 'Retour à la connexion',
  checkYourEmail: 'Consultez votre boîte de réception',
  emailResentSuccess: 'L’e-mail a été renvoyé',
  errorSending: 'L’e-mail n’a pas pu être envoyé. Réessayez.',
  iAcceptThe: 'J’accepte les ',
  privacyPolicy: 'politique de confidentialité',
  resendEmail: 'Renvoyer l’e-mail',
  termsOfService: 'conditions d’utilisation',
  verificationEmailSent: 'Nous avons envoyé un lien à {{email}}. Ouvrez-le sur cet appareil pour commencer.',
};
