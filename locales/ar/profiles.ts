export default {
  whoIsWatching: 'من يشاهد؟',
};
