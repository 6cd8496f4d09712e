export default {
  privacy: 'Privacidad',
};
