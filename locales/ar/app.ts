export default {
  tagline: 'تلفازك كما تحب',
};
