export default {
  failed: 'La playlist n’a pas pu être changée. {{error}}',
};
