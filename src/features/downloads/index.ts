export { OfflinePage } from './screens/offline_page.tsx';
