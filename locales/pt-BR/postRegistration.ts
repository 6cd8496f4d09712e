export default {
  stepOf: 'Etapa {{current}} de {{total}} · {{label}}',
};
