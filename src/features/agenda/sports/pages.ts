/*
 * Defers loading the agenda screen's module to a dynamic import.
 */
import { lazyPage } from '#kit/navigation/lazy_page.tsx';

export const AgendaScreen = lazyPage(async () => (await import('./tab/agenda_screen.tsx')).AgendaScreen);
