import type errors from '../../locales/en/errors.json';

/** One line for each file of texts: makes every key of `t('errors.…')` checked by the compiler. */
export interface Texts {
  errors: typeof errors;
}
declare module 'i18next' {
  interface CustomTypeOptions {
    resources: { translation: Texts };
  }
}
