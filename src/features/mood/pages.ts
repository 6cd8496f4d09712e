import { lazyOpener, lazyPage } from '#kit/navigation/lazy_page.tsx';

export const openMoodResults = lazyOpener(
  async () => (await import('./screens/open_mood_results.tsx')).openMoodResults,
);
export const TvMoodPrompt = lazyPage(
  async () => (await import('./screens/tv/tv_mood_prompt.tsx')).TvMoodPrompt,
);
