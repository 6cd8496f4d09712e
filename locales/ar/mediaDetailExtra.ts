export default {
  mediaNotFound: 'تعذّر العثور على هذا العمل',
};
