export default {
  mustAccept: 'Acepta primero las condiciones',
  title: 'Condiciones',
};
