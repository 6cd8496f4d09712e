export default {
  conflict: 'Ya se está viendo en otro dispositivo',
  activeOn: 'Esta suscripción se está usando en {{device}}.',
  warning: 'Si lo ves en ambos, uno de ellos puede detenerse.',
  cancel: 'Cancelar',
  watchAnyway: 'Ver de todos modos',
};
