export default {
  mustAccept: 'وافق على الشروط أولًا',
  title: 'الشروط',
};
