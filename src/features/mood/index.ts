export { openMoodResults, TvMoodPrompt } from './pages.ts';
