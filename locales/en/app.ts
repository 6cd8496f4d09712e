const app = {
  tagline: 'Your TV, your way',
} as const;
export default app;

declare module 'i18next' {
  interface Texts {
    app: typeof app;
  }
}
