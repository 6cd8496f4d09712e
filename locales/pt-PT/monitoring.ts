export default {
  accountBannedDetail: 'O fornecedor bloqueou esta conta. Só ele a pode reativar.',
};
