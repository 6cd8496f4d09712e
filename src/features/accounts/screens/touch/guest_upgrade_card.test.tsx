/*
 * Runs the guest upgrade, the forgotten password and the television pairing against local services
 * that are started once and kept in memory. Accounts made by one test are still there in the next,
 * so each test uses addresses of its own. Pages that would open in a browser are caught by a spy
 * on `openOutside` and fetched directly.
 */
import { fireEvent, screen, waitFor } from '@testing-library/react';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { renderApp } from '#app/testing/render_app.tsx';
import { type Services, startServices } from '#local-services/index.ts';
import { MemoryStore } from '#local-services/store.ts';
import { openAccountLink } from '../../open_account_link.tsx';
import { ForgotPasswordDialog } from './forgot_password_dialog.tsx';
import { GuestUpgradeCard } from './guest_upgrade_card.tsx';
import { openTvPairing } from './pair_tv_screen.tsx';

let embedded: Services;
beforeAll(async () => {
  // Without confirmation by e-mail, the upgrade in the first test takes effect at once and the
  // card can disappear.
  embedded = await startServices({ store: new MemoryStore(), accounts: { confirmsAddresses: false } });
});
afterAll(() => embedded.close());

const password = 'correct horse';
const press = (name: string) => fireEvent.click(screen.getByRole('button', { name }));
/**
 * Renders the card before anybody is signed in, which shows that it stays hidden then and appears
 * by itself once the guest session starts. The returned id lets a test prove that the upgrade kept
 * the same user.
 */
async function openGuest() {
  const app = await renderApp(<GuestUpgradeCard />, { launch: { settings: embedded.settings } });
  expect(screen.queryByText('Keep what you have set up')).toBeNull();
  await app.services.session.api.client.signInAnonymously();
  await screen.findByText('Keep what you have set up');
  return { ...app, id: app.services.session.currentUserId() };
}
/**
 * Has to be awaited before the dialog is opened again; with two password fields in the document,
 * `getByLabelText` would throw.
 */
const dialogIsGone = () => waitFor(() => expect(screen.queryByLabelText('Password')).toBeNull());
function createWithEmail(email: string) {
  press('With e-mail');
  fireEvent.change(screen.getByLabelText('E-mail address'), { target: { value: email } });
  fireEvent.change(screen.getByLabelText('Password'), { target: { value: password } });
  press('Create account');
}

it('gives a guest an e-mail address, unless it belongs to somebody else', async () => {
  await embedded.accounts.signUp('ada@example.org', password, {}, null);
  const { services, id } = await openGuest();
  // This address has no dot, so the dialog itself refuses it and stays open until it is cancelled.
  createWithEmail('ada@example');
  await screen.findByText('Please enter a valid e-mail address');
  press('Cancel');
  await dialogIsGone();
  createWithEmail('ada@example.org');
  await screen.findByText('There is already an account with these details');
  await dialogIsGone();
  // The spaces around the address check that it is trimmed; the session below must hold it without
  // them.
  createWithEmail(' bea@example.org ');
  await waitFor(() => expect(screen.queryByText('Keep what you have set up')).toBeNull());
  expect(services.session.currentSession()?.user).toMatchObject({ id, email: 'bea@example.org' });
});

it('opens the page with the mail for a new password, which never leaves this machine', async () => {
  await embedded.accounts.signUp('dora@example.org', password, {}, null);
  const { platform } = await renderApp(<ForgotPasswordDialog />, { launch: { settings: embedded.settings } });
  const opened = vi.spyOn(platform.device, 'openOutside').mockResolvedValue();
  fireEvent.change(screen.getByRole('textbox'), { target: { value: 'dora@example.org' } });
  press('Send');
  await screen.findByText('The link for a new password is in a browser on this device.');
  expect(await (await fetch(opened.mock.lastCall![0])).text()).toContain('dora@example.org');
});

it('links a Google account by way of the browser', async () => {
  const { services, platform, id } = await openGuest();
  const opened = vi.spyOn(platform.device, 'openOutside').mockResolvedValue();
  press('Continue with Google');
  await waitFor(() => expect(opened).toHaveBeenCalled());
  const body = new URLSearchParams({ email: 'cleo@example.org', password });
  // The redirect is not followed, because its `location` header is the link that the application
  // has to open next.
  const answer = await fetch(opened.mock.lastCall![0], { method: 'POST', body, redirect: 'manual' });
  await openAccountLink(services, answer.headers.get('location')!);
  await screen.findByText('Your account is ready');
  expect(services.session.currentSession()?.user).toMatchObject({ id, email: 'cleo@example.org' });
});

it('has no account yet that a television could sign in to', async () => {
  const { services } = await openGuest();
  // Not awaited yet: the promise settles only when the refusal is closed further down.
  const answer = openTvPairing(services, services, 'ABCD-1234');
  await screen.findByText('Create an account first');
  expect(screen.queryByLabelText('Code on the television')).toBeNull();
  press('Close');
  expect(await answer).toBe(false);
});
