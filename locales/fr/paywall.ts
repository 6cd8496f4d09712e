export default {
  privacy: 'Confidentialité',
};
