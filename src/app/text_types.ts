import 'i18next';

/** Each file of `locales/en` adds its own keys to `Texts`, so that the compiler knows all of them. */
declare module 'i18next' {
  interface Texts {}
  interface CustomTypeOptions {
    resources: { translation: Texts };
    // Codes such as "error.INTERNAL_ERROR" are whole keys.
    contextSeparator: '@';
    strictKeyChecks: true;
    strictInterpolationChecks: true;
  }
}
