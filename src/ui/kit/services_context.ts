import { createContext, use } from 'react';

const ServicesContext = createContext<object | null>(null);

/** Hands everything that the application built to the screens below it. */
export const ServicesProvider = ServicesContext.Provider;

/**
 * A hook for the screens of one feature, typed with what that feature offers:
 * `export const useLive = servicesHook<LiveServices>()`.
 */
export function servicesHook<Services extends object>() {
  return () => {
    const services = use(ServicesContext);
    if (!services) throw new Error('There is no ServicesProvider above this screen');
    return services as Services;
  };
}
