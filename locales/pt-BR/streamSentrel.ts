export default {
  conflict: 'Já em uso em outro dispositivo',
  activeOn: 'Esta assinatura está em uso em {{device}}.',
  warning: 'Assistir nos dois pode interromper um deles.',
  cancel: 'Cancelar',
  watchAnyway: 'Assistir mesmo assim',
};
