export default {
  tagline: 'Tu tele, a tu manera',
};
