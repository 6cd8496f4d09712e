export default {
  available: 'متاح',
};
