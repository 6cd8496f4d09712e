import type { ComponentType, ReactNode } from 'react';
import { ChangeNotifier } from '#core/change_notifier.ts';

/** How a page or dialog comes and goes. Ready ones stand in routes.tsx. */
export interface RouteStyle {
  /** What lies below is covered whole and need not be painted. */
  readonly isOpaque: boolean;
  /** Draws itself with `motion`; its `exit` is waited for. */
  readonly Frame: ComponentType<RouteFrameProps>;
  readonly enterMs: number;
  readonly exitMs: number;
  /** Dialogs and sheets only. */
  readonly barrier?: {
    /** Of the black over the page. */
    opacity: number;
    /** A tap on it does what Back does. */
    isDismissible: boolean;
  };
}
export interface RouteFrameProps {
  style: RouteStyle;
  children: ReactNode;
  /** To be called when the way in is over. */
  onEntered: () => void;
}

export interface Route {
  readonly id: number;
  /** None for the home page, which the root hands to the view. */
  readonly page: ReactNode;
  readonly style: RouteStyle | null;
}

export interface NavigatorObserver {
  didPush?(route: Route): void;
  didPop?(route: Route): void;
  /** The old route ended without a result. */
  didReplace?(oldRoute: Route, newRoute: Route): void;
}

/** Answers whether it dealt with Back itself. */
export type BackInterceptor = () => boolean;

/**
 * The pages and dialogs of the application, one above the other. Those below keep their state. Screens get it by
 * `useKit().navigator`, all others by `services.navigator`.
 */
export class AppNavigator extends ChangeNotifier {
  #routes: readonly Route[] = [{ id: 0, page: null, style: null }];
  #nextId = 1;
  readonly #results = new Map<number, (result: unknown) => void>();
  readonly #interceptors = new Map<number, BackInterceptor[]>();
  readonly #observers = new Set<NavigatorObserver>();

  /** The lowest first; never empty. */
  get routes() {
    return this.#routes;
  }

  get current(): Route {
    return this.#routes.at(-1)!;
  }

  get canPop() {
    return this.#routes.length > 1;
  }

  /** Would the home page deal with Back? */
  get isHomeIntercepted() {
    return this.#interceptors.has(this.#routes[0]!.id);
  }

  isCurrent(route: Route) {
    return this.current.id === route.id;
  }

  /** Ends with what the page was closed with; with nothing after Back and when it was replaced. */
  push<Result>(page: ReactNode, style: RouteStyle): Promise<Result | undefined> {
    const { route, result } = this.#create<Result>(page, style);
    this.#show([...this.#routes, route]);
    for (const observer of [...this.#observers]) observer.didPush?.(route);
    return result;
  }

  /** The page on top gives way to another one. */
  replace<Result>(page: ReactNode, style: RouteStyle): Promise<Result | undefined> {
    return this.#replaceFrom(this.#routes.length - 1, page, style);
  }

  /** The new page is the only one. */
  replaceAll<Result>(page: ReactNode, style: RouteStyle): Promise<Result | undefined> {
    return this.#replaceFrom(0, page, style);
  }

  /** Closes the page on top, whatever it would answer to Back. The home page stays. */
  pop(result?: unknown) {
    this.close(this.current, result);
  }

  /** Closes this page or dialog, also when others lie above it; nothing happens when it is gone already. */
  close(route: Pick<Route, 'id'>, result?: unknown) {
    const closed = this.#routes.slice(1).find(({ id }) => id === route.id);
    if (!closed) return;
    this.#show(this.#routes.filter((other) => other !== closed));
    this.#end(closed, result);
    for (const observer of [...this.#observers]) observer.didPop?.(closed);
  }

  /** What the Back key and button do: ask the page on top, then close it. False when nothing was left to do. */
  back(): boolean {
    const interceptors = this.#interceptors.get(this.current.id) ?? [];
    if ([...interceptors].reverse().some((intercept) => intercept())) return true;
    if (!this.canPop) return false;
    this.pop();
    return true;
  }

  /** The one added last is asked first. The answer takes it away again. */
  interceptBack(route: Pick<Route, 'id'>, interceptor: BackInterceptor) {
    this.#interceptors.set(route.id, [...(this.#interceptors.get(route.id) ?? []), interceptor]);
    this.notifyListeners();
    return () => {
      const left = (this.#interceptors.get(route.id) ?? []).filter((other) => other !== interceptor);
      if (left.length) this.#interceptors.set(route.id, left);
      else this.#interceptors.delete(route.id);
      this.notifyListeners();
    };
  }

  observe(observer: NavigatorObserver) {
    this.#observers.add(observer);
    return () => void this.#observers.delete(observer);
  }

  override dispose() {
    for (const route of this.#routes) this.#end(route);
    this.#observers.clear();
    super.dispose();
  }

  #replaceFrom<Result>(index: number, page: ReactNode, style: RouteStyle) {
    const { route, result } = this.#create<Result>(page, style);
    const replaced = this.#routes.slice(index);
    this.#show([...this.#routes.slice(0, index), route]);
    for (const old of replaced.reverse()) {
      this.#end(old);
      for (const observer of [...this.#observers]) observer.didReplace?.(old, route);
    }
    return result;
  }

  #create<Result>(page: ReactNode, style: RouteStyle) {
    const route: Route = { id: this.#nextId++, page, style };
    const result = new Promise<Result | undefined>((resolve) =>
      this.#results.set(route.id, resolve as (result: unknown) => void),
    );
    return { route, result };
  }

  #end(route: Route, result?: unknown) {
    this.#results.get(route.id)?.(result);
    this.#results.delete(route.id);
  }

  #show(routes: readonly Route[]) {
    this.#routes = routes;
    this.notifyListeners();
  }
}
