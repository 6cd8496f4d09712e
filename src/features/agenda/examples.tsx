import type { Examples } from '#kit/gallery/examples.ts';
import { AgendaScreen } from './pages.ts';
import { TelevisionAgenda } from './tab/gallery/television_agenda.tsx';

export default {
  AgendaScreen,
  AgendaTvLayout: TelevisionAgenda,
} satisfies Examples;
