const languageInvite = {
  title: '¿Korvello en portugués?',
  body: 'Tu dispositivo está en portugués, y Korvello también lo habla.',
  accept: 'Cambiar a portugués',
  decline: 'No, gracias',
};
export default languageInvite;
