export { openSearch, TvSearchScreen } from './pages.ts';
export { TvAskMoodCard } from './screens/tv/tv_ask_mood_card.tsx';
export type { SearchServices } from './search_services.ts';
export { createSearchWork } from './services/search_work.ts';
export { LiveSearchLines } from './stores/live_search_lines.ts';
export { SearchHistoryStore } from './stores/search_history_store.ts';
export { SearchIndex } from './stores/search_index.ts';
