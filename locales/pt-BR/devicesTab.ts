export default {
  noDevices: 'Nenhum dispositivo ainda',
  now: 'Agora',
};
