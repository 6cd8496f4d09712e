/**
 * Tells the viewer that the subscription is playing on `{{device}}`, and offers to watch anyway.
 */
export default {
  conflict: 'Já em uso noutro dispositivo',
  activeOn: 'Esta subscrição está a ser usada em {{device}}.',
  warning: 'Ver nos dois pode interromper um deles.',
  cancel: 'Cancelar',
  watchAnyway: 'Ver mesmo assim',
};
