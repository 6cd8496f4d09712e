import type { Platform } from '#platform/platform.ts';

const SHOWN_MS = 3000;

/** Hides the pointer of a television, which a remote could not move out of the picture, until a mouse moves it. */
export function hidePointer({ channel }: Pick<Platform, 'channel'>) {
  const root = document.documentElement;
  const hide = () => root.toggleAttribute('data-hides-pointer', true);
  let timer: ReturnType<typeof setTimeout>;
  addEventListener(
    'pointermove',
    ({ pointerType, movementX, movementY }) => {
      // The host's own nudge arrives as a movement of 0.
      if (pointerType !== 'mouse' || (movementX === 0 && movementY === 0)) return;
      root.toggleAttribute('data-hides-pointer', false);
      clearTimeout(timer);
      timer = setTimeout(hide, SHOWN_MS);
    },
    { capture: true, passive: true },
  );
  hide();
  void channel('com.korvello.app/platform').invoke('nudgePointer');
}
