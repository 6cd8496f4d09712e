import { fireEvent, screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import { renderApp } from '#app/testing/render_app.tsx';
import { offerLanguageInvite } from './language_invite.ts';

it.each([
  ['pt-BR', 'en', 'Switch to Portuguese', 'pt-BR'],
  ['pt-AO', 'es', 'Cambiar a portugués', 'pt-PT'],
  ['pt-PT', 'en', 'No, thanks', 'en'],
  ['pt-PT', 'pt-BR', null, 'pt-BR'],
  ['fr-FR', 'en', null, 'en'],
] as const)('on a device in %s that shows %s, "%s" leads to %s', async (locale, before, button, after) => {
  const { services, platform } = await renderApp('');
  const facts = await platform.device.facts();
  platform.device.facts = async () => ({ ...facts, locale });
  await services.appLanguage.change(before);
  const offered = offerLanguageInvite(services, services);
  if (button) fireEvent.click(await screen.findByRole('button', { name: button }));
  await offered;
  expect(services.texts.language).toBe(after);
  // The invitation is never repeated.
  await services.appLanguage.change(before);
  await offerLanguageInvite(services, services);
});
