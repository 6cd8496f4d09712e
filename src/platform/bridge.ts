import { openDoor } from './open_door.ts';
import { PageEvents } from './page_events.ts';
import { createPlatform, type LifecycleState, type Surroundings } from './platform.ts';

/** The platform of a page. */
export async function connectPlatform(address = `ws://${location.host}/door`) {
  const events = new PageEvents();
  return createPlatform(await openDoor(events, address), events, pageSurroundings());
}

function pageSurroundings(): Surroundings {
  const state = (): LifecycleState => (document.visibilityState === 'visible' ? 'resumed' : 'hidden');
  return {
    hasWorkers: true,
    get lifecycle() {
      return state();
    },
    onLifecycle(listener) {
      const tell = () => listener(state());
      document.addEventListener('visibilitychange', tell);
      return () => document.removeEventListener('visibilitychange', tell);
    },
    readClipboard: () => navigator.clipboard.readText(),
    writeClipboard: (text) => navigator.clipboard.writeText(text),
  };
}
