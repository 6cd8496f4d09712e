const explorerPrompt = {
  label: 'Say what you feel like watching',
  examples: 'A feel-good movie for tonight\nAn anime with epic fight scenes\nA series to binge-watch',
  likeFilm: 'A gripping thriller like Se7en...',
  withActor: 'Something with {{actor}}',
} as const;
export default explorerPrompt;

declare module 'i18next' {
  interface Texts {
    explorerPrompt: typeof explorerPrompt;
  }
}
