import { render } from '@testing-library/react';
import type { ReactNode } from 'react';
import { I18nextProvider } from 'react-i18next';
import type { Language } from '#core/services/app_language.ts';
import { ServicesProvider } from '#kit/services_context.ts';
import { createTexts } from '../texts.ts';

/** One component with its texts and only the services that it reads. Also for tests in the browser. */
export async function renderWith(element: ReactNode, services: object = {}, language: Language = 'en') {
  const texts = await createTexts();
  await texts.changeLanguage(language);
  return render(element, {
    wrapper: ({ children }) => (
      <I18nextProvider i18n={texts}>
        <ServicesProvider value={services}>{children}</ServicesProvider>
      </I18nextProvider>
    ),
  });
}
