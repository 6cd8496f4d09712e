const languageInvite = {
  title: 'Korvello en portugais ?',
  body: 'Votre appareil est en portugais, et Korvello le parle aussi.',
  accept: 'Passer au portugais',
  decline: 'Non merci',
};
export default languageInvite;
