export default {
  stepOf: 'Paso {{current}} de {{total}} · {{label}}',
};
