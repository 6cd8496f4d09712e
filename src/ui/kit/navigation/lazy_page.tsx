import {
  type ComponentType,
  isValidElement,
  type ReactNode,
  useEffect,
  useLayoutEffect,
  useState,
} from 'react';
import { reportBug } from '#core/services/failure.ts';
import { loadCode } from '#platform/known_host.ts';
import { settleFocus } from '../focus/focus_keeper.ts';

export interface LazyPage<Props> {
  (props: Props): ReactNode;
  /** Fetches the code ahead of time, so that the page opens without waiting. Never rejects. */
  preload(): Promise<void>;
  isLoaded(): boolean;
}

/**
 * A component whose code is fetched when it is first shown:
 * `lazyPage(async () => (await import('./screens/guide_screen.tsx')).GuideScreen)`.
 *
 * It renders nothing until then. React's own `lazy` is not used, because React holds back whatever has
 * suspended once for 300 ms, while the code arrives from this machine in a tenth of that time.
 */
export function lazyPage<Props extends object>(load: () => Promise<ComponentType<Props>>): LazyPage<Props> {
  let Loaded: ComponentType<Props> | undefined;
  const fetchCode = async () => {
    Loaded ??= await loadCode(load);
  };

  // biome-ignore lint/correctness/noComponentHookFactories: `lazyPage` is called once per page, at module level
  function Page(props: Props) {
    const [outcome, setOutcome] = useState<{ error?: unknown } | null>(Loaded ? {} : null);
    useEffect(() => {
      if (outcome) return;
      fetchCode().then(
        () => setOutcome({}),
        (error: unknown) => setOutcome({ error }),
      );
    }, [outcome]);
    // A page's effects may rely on it having the focus already, as it does when the
    // shell renders it directly.
    const [isLate] = useState(!Loaded);
    const hasArrived = isLate && !!Loaded;
    useLayoutEffect(() => {
      if (hasArrived) settleFocus();
    }, [hasArrived]);
    if (Loaded) return <Loaded {...props} />;
    // The error boundary above offers to try again, which fetches the code again.
    if (outcome) throw outcome.error;
    return null;
  }
  return Object.assign(Page, { preload: () => fetchCode().catch(reportBug), isLoaded: () => !!Loaded });
}

/**
 * The same for a function that opens a page, sheet or dialog. Another call while the code is on its way opens nothing,
 * and ends as after Back.
 */
export function lazyOpener<Args extends unknown[], Result>(load: () => Promise<(...args: Args) => Result>) {
  let isLoading = false;
  return async (...args: Args): Promise<Awaited<Result> | undefined> => {
    if (isLoading) return undefined;
    isLoading = true;
    const open = await loadCode(load).finally(() => {
      isLoading = false;
    });
    return await open(...args);
  };
}

/** False while `page` is a lazy page whose code has not arrived yet. */
export function useIsPageReady(page: ReactNode) {
  const lazy = isValidElement(page) && isLazyPage(page.type) ? page.type : null;
  const [isReady, setIsReady] = useState(() => lazy?.isLoaded() ?? true);
  useEffect(() => {
    if (!isReady) void lazy?.preload().then(() => setIsReady(true));
  }, [isReady, lazy]);
  return isReady;
}

const isLazyPage = (type: unknown): type is LazyPage<never> =>
  typeof type === 'function' && 'preload' in type;
