import type { Examples } from '#kit/gallery/examples.ts';
import { ProviderMonitoringPage } from './pages.ts';

export default { ProviderMonitoringScreen: ProviderMonitoringPage } satisfies Examples;
