export default {
  accountBannedDetail: 'El proveedor ha bloqueado esta cuenta. Solo él puede reactivarla.',
};
