import { createContext, use } from 'react';

const ServicesContext = createContext<object | null>(null);

/** Provides the application's services to the screens below it. */
export const ServicesProvider = ServicesContext.Provider;

/**
 * Every service that has a builder. `src/app/services.ts` fills this in, because the kit may not import it.
 */
// biome-ignore lint/suspicious/noEmptyInterface: only an interface can be extended from another file
export interface BuiltServices {}

/** The names in `Wanted` that nobody builds, or that are built with another type. */
type Unbuilt<Wanted> = {
  [Name in keyof Wanted]-?: BuiltServices extends Record<Name, Wanted[Name]> ? never : Name;
}[keyof Wanted];

/**
 * Makes the hook through which one feature's screens read services:
 * `export const useLive = servicesHook<LiveServices>()`.
 *
 * If the application does not build all of `Wanted`, that line fails to compile with "Expected 1 arguments".
 * The type of the argument names the services that lack a builder in `src/app/services/`.
 */
export function servicesHook<Wanted extends object>(
  ..._: [Unbuilt<Wanted>] extends [never] ? [] : [servicesThatNobodyBuilds: Unbuilt<Wanted>]
) {
  return () => {
    const services = use(ServicesContext);
    if (!services) throw new Error('There is no ServicesProvider above this screen');
    return services as Wanted;
  };
}
