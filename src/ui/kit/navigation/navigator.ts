import type { ComponentType, ReactNode } from 'react';
import { ChangeNotifier } from '#core/change_notifier.ts';

/** The transition of a page or dialog. The standard ones are in routes.tsx. */
export interface RouteStyle {
  /** The route fully covers the ones below, which then need no painting. */
  readonly isOpaque: boolean;
  /** Animates with `motion`. The route is removed after its `exit` animation. */
  readonly Frame: ComponentType<RouteFrameProps>;
  readonly enterMs: number;
  readonly exitMs: number;
  /** Dialogs and sheets only. */
  readonly barrier?: {
    /** The opacity of the black backdrop. */
    opacity: number;
    /** A tap on it does what Back does. */
    isDismissible: boolean;
  };
}
export interface RouteFrameProps {
  style: RouteStyle;
  children: ReactNode;
  /** Call this when the enter transition has finished. */
  onEntered: () => void;
}

export interface Route {
  readonly id: number;
  /** Empty for the home page, which the root passes to the view directly. */
  readonly page: ReactNode;
  readonly style: RouteStyle | null;
}

export interface NavigatorObserver {
  didPush?(route: Route): void;
  didPop?(route: Route): void;
}

/** Returns true if it handled Back. */
export type BackInterceptor = () => boolean;

/**
 * The stack of pages and dialogs. Covered ones keep their state. Screens use `useKit().navigator`, and other
 * code uses `services.navigator`.
 */
export class AppNavigator extends ChangeNotifier {
  #routes: readonly Route[] = [{ id: 0, page: null, style: null }];
  #nextId = 1;
  readonly #results = new Map<number, (result: unknown) => void>();
  readonly #interceptors = new Map<number, BackInterceptor[]>();
  readonly #observers = new Set<NavigatorObserver>();

  /** From bottom to top. Never empty. */
  get routes() {
    return this.#routes;
  }

  get current(): Route {
    return this.#routes.at(-1)!;
  }

  /** The top page, under any dialogs and sheets. */
  get currentPage(): Route {
    return this.#routes.findLast((route) => !isOverlay(route))!;
  }

  get canPop() {
    return this.#routes.length > 1;
  }

  /** True if the home page has a Back interceptor. */
  get isHomeIntercepted() {
    return this.#interceptors.has(this.#routes[0]!.id);
  }

  isCurrent(route: Route) {
    return this.current.id === route.id;
  }

  /** Whether no other page covers this one. A dialog belongs to the page below it. */
  isPageOnTop(route: Pick<Route, 'id'>) {
    const index = this.#routes.findIndex(({ id }) => id === route.id);
    return index >= this.#routes.indexOf(this.currentPage);
  }

  /** Resolves with the page's result, or with undefined after Back. */
  push<Result>(page: ReactNode, style: RouteStyle): Promise<Result | undefined> {
    const { route, result } = this.#create<Result>(page, style);
    this.#show([...this.#routes, route]);
    for (const observer of [...this.#observers]) observer.didPush?.(route);
    return result;
  }

  /** Closes the top page without consulting its Back interceptors. The home page stays. */
  pop(result?: unknown) {
    this.close(this.current, result);
  }

  /**
   * Closes this route even if others are above it. The dialogs and sheets of a page close with it. Does
   * nothing if the route is already closed.
   */
  close(route: Pick<Route, 'id'>, result?: unknown) {
    const index = this.#routes.findIndex(({ id }) => id === route.id);
    const closed = this.#routes[index];
    if (index < 1 || !closed) return;
    const above = this.#routes.slice(index + 1);
    const nextPage = above.findIndex((other) => !isOverlay(other));
    const own = isOverlay(closed) ? [] : above.slice(0, nextPage < 0 ? above.length : nextPage);
    this.#show(this.#routes.filter((other) => other !== closed && !own.includes(other)));
    for (const gone of [...own.reverse(), closed]) {
      this.#end(gone, gone === closed ? result : undefined);
      for (const observer of [...this.#observers]) observer.didPop?.(gone);
    }
  }

  /**
   * Handles Back: tries the top page's interceptors, then closes it. Returns false
   * if there was nothing to do.
   */
  back(): boolean {
    const interceptors = this.#interceptors.get(this.current.id) ?? [];
    if ([...interceptors].reverse().some((intercept) => intercept())) return true;
    if (!this.canPop) return false;
    this.pop();
    return true;
  }

  /** The newest interceptor runs first. Returns a function that removes it. */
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

/** Dialogs and sheets leave the page below visible. */
const isOverlay = ({ style }: Route) => style?.isOpaque === false;
