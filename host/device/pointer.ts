import koffi from 'koffi';

/**
 * Moves the pointer by one pixel. Under X11, browsers notice that a page has hidden it only when it moves. Does nothing
 * without X11 or its library.
 */
export function nudgePointer() {
  try {
    const library = koffi.load('libX11.so.6');
    const display = library.func('void *XOpenDisplay(str name)')(null);
    if (!display) return;
    library.func(
      'int XWarpPointer(void *display, ulong from, ulong to, int fromX, int fromY, uint width, uint height, int x, int y)',
    )(display, 0, 0, 0, 0, 0, 0, 1, 0);
    library.func('int XCloseDisplay(void *display)')(display);
  } catch {
    // The pointer stays in sight until somebody moves it.
  }
}
