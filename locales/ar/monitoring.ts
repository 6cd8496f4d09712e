export default {
  accountBannedDetail: 'حظر المزوّد هذا الحساب، ولا يستطيع إعادة فتحه إلا المزوّد نفسه.',
};
