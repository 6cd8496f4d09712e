const engagement = {
  later: 'Later',
  soloDev: {
    title: 'Thank you for watching',
    subtitle: 'Korvello is an independent project. It is good to see you enjoying it.',
  },
  rating: {
    title: 'Enjoying Korvello?',
    subtitle: 'A rating takes a moment and helps others to find it.',
    cta: 'Rate it',
  },
  discord: {
    title: 'Have your say',
    subtitle: 'Share ideas and get help in the community.',
    cta: 'Join',
  },
} as const;
export default engagement;

declare module 'i18next' {
  interface Texts {
    engagement: typeof engagement;
  }
}
