export default {
  genericError: 'حدث خطأ. يُرجى المحاولة مرة أخرى.',
};
