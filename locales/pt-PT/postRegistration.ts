export default {
  stepOf: 'Passo {{current}} de {{total}} · {{label}}',
};
