export default {
  failed: 'تعذّر تغيير القائمة. {{error}}',
};
