export default {
  accountBannedDetail: 'Le fournisseur a bloqué ce compte. Lui seul peut le rouvrir.',
};
