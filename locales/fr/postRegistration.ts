export default {
  stepOf: 'Étape {{current}} sur {{total}} · {{label}}',
};
