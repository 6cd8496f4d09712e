export default {
  accountBannedDetail: 'O provedor bloqueou esta conta. Só ele pode reativá-la.',
};
