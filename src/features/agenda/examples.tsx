import type { Examples } from '#kit/gallery/examples.ts';
import { AgendaScreen } from './sports/pages.ts';

export default { AgendaScreen: () => <AgendaScreen isActive /> } satisfies Examples;
