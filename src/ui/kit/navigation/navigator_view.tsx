import { AnimatePresence, PresenceContext, useIsPresent } from 'motion/react';
import { type ComponentType, type ReactNode, useCallback, useEffect, useState } from 'react';
import { FocusScope } from '../focus/focus_scope.tsx';
import { isBackKey } from '../focus/remote_keys.ts';
import { useKit } from '../kit_services.ts';
import { useNotifier } from '../use_notifier.ts';
import { useIsPageReady } from './lazy_page.tsx';
import type { Route } from './navigator.ts';
import styles from './navigator_view.module.css';
import { RouteContext } from './route_context.ts';
import { useSingleTaps } from './use_single_taps.ts';

/** Renders all open pages and dialogs. `Boundary` keeps an error in one from breaking the others. */
export function NavigatorView({
  home,
  Boundary,
}: {
  home: ReactNode;
  Boundary: ComponentType<{ children: ReactNode }>;
}) {
  const { navigator } = useKit();
  const routes = useNotifier(navigator, (n) => n.routes);
  const [enteredId, setEnteredId] = useState(0);
  const lowestPainted = routes.findLastIndex(({ id, style }) => style?.isOpaque && id <= enteredId);

  useSingleTaps(navigator);
  useEffect(() => {
    const listen = (event: KeyboardEvent) => {
      if (!isBackKey(event.key) || event.defaultPrevented || event.isComposing) return;
      // Repeats are ignored, or holding the key would close page after page.
      if (event.repeat || navigator.back()) event.preventDefault();
    };
    addEventListener('keydown', listen);
    return () => removeEventListener('keydown', listen);
  }, [navigator]);

  return (
    <AnimatePresence>
      {routes.map((route, index) => (
        <RouteView
          key={route.id}
          route={route}
          isOnTop={index === routes.length - 1}
          isCovered={index < lowestPainted}
          onEntered={setEnteredId}
        >
          <Boundary>{route.id === 0 ? home : route.page}</Boundary>
        </RouteView>
      ))}
    </AnimatePresence>
  );
}

function RouteView({
  route,
  isOnTop,
  isCovered,
  onEntered,
  children,
}: {
  route: Route;
  isOnTop: boolean;
  isCovered: boolean;
  onEntered: (id: number) => void;
  children: ReactNode;
}) {
  const isPresent = useIsPresent();
  const tellEntered = useCallback(() => onEntered(route.id), [onEntered, route.id]);
  // Animations inside the page must not take part in the page's own transition.
  const page = <PresenceContext value={null}>{children}</PresenceContext>;
  const { style } = route;
  // A lazy page begins its transition once it has something to show. The page below stays visible until then.
  const isReady = useIsPageReady(route.page);
  return (
    <RouteContext value={route}>
      <div
        className={styles.route}
        aria-hidden={!(isOnTop && isPresent)}
        style={{ visibility: isCovered ? 'hidden' : undefined }}
      >
        <FocusScope isOnTop={isOnTop && isPresent} hasFrame={style !== null && isReady}>
          {!style && page}
          {style && isReady && (
            <style.Frame style={style} onEntered={tellEntered}>
              {page}
            </style.Frame>
          )}
        </FocusScope>
      </div>
    </RouteContext>
  );
}
