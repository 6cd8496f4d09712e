export { openSearch, TvSearchScreen } from './pages.ts';
export { LiveSearchLines } from './providers/live_search_lines.ts';
export { SearchHistoryStore } from './providers/search_history_store.ts';
export { SearchIndex } from './providers/search_index.ts';
export { TvAskMoodCard } from './screens/tv/tv_ask_mood_card.tsx';
export type { SearchServices } from './search_services.ts';
export { createSearchWork } from './services/search_work.ts';
