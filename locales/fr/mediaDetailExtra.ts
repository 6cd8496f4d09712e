export default {
  mediaNotFound: 'Ce titre est introuvable',
};
