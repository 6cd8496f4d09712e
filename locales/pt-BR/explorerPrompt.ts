export default {
  label: 'Diga o que você quer ver',
  examples:
    'Um thriller arrebatador como Se7en...\nUm filme feel-good para hoje à noite\nUm anime com lutas épicas\nUma série para devorar',
  withActor: 'Algo com {{actor}}',
};
