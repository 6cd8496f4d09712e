export default {
  privacy: 'Privacidade',
};
