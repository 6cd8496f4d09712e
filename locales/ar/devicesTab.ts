export default {
  noDevices: 'لا توجد أجهزة بعد',
  now: 'الآن',
};
