export default {
  noDevices: 'Ainda sem dispositivos',
  now: 'Agora',
};
