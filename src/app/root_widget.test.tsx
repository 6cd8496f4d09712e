import { fireEvent, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { renderApp } from './testing/render_app.tsx';

const Shown = ({ answer }: { answer: () => string }) => answer();

it.each([
  ['development', false, 'Development'],
  ['staging', false, 'Preprod'],
  ['production', false, null],
  ['development', true, null],
])('in %s (television: %s) the badge says %s', async (environment, isTelevision, text) => {
  await renderApp('the screen', { launch: { environment, isTelevision } });
  screen.getByText('the screen');
  expect(screen.queryByText(/^(Production|Preprod|Development)$/)?.textContent ?? null).toBe(text);
});

it('stays usable when a screen breaks', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const answer = vi.fn((): string => {
    throw new Error('broken');
  });
  await renderApp(<Shown answer={answer} />, { language: 'fr' });
  answer.mockImplementation(() => 'whole again');
  fireEvent.click(screen.getByRole('button', { name: 'Réessayer' }));
  screen.getByText('whole again');
});

it('turns the page round for Arabic', async () => {
  const { services } = await renderApp('the screen', { language: 'ar' });
  expect(document.documentElement.dir).toBe('rtl');
  await services.texts.changeLanguage('pt-BR');
  expect([document.documentElement.lang, document.documentElement.dir]).toEqual(['pt-BR', 'ltr']);
});
