export default {
  stepOf: 'الخطوة {{current}} من {{total}} · {{label}}',
};
