export { openMoodResults, TvMoodPrompt } from './pages.ts';
export { findTitleShortcut, looksLikeTitle } from './services/title_shortcut.ts';
