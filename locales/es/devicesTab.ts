export default {
  noDevices: 'Aún no hay dispositivos',
  now: 'Ahora',
};
