export default {
  home: 'المضيف',
  away: 'الضيف',
};
