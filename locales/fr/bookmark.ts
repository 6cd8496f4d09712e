export default {
  add: 'À voir plus tard',
};
