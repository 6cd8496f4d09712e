export default {
  tagline: 'Votre télé, à votre façon',
};
