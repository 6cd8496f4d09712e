export default {
  privacy: 'الخصوصية',
};
