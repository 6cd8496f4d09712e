/*
 * Runs the profile store against one in-process backend that the tests share, with a real client,
 * session and preferences for each opened device. Answers scripted in `embedded.weather` play
 * outages, missing calls and prepared lists, while a separate `ProfileService` on the same client
 * plays another device, because the store is not told of its calls. A restart is a closed device
 * whose `data` is handed to a new one.
 */
import { afterAll, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { openDevice } from '#app/testing/open_device.ts';
import { type Services, startServices } from '#local-services/index.ts';
import { MemoryStore } from '#local-services/store.ts';
import { ProfileService } from '../services/profile_service.ts';
import { ProfileStore } from './profile_store.ts';

let embedded: Services;
beforeAll(async () => {
  embedded = await startServices({ store: new MemoryStore(), accounts: { confirmsAddresses: false } });
});
// Ends the scripted answers of the previous test. The backend itself keeps running, with the
// accounts made so far.
beforeEach(() => embedded.weather.clear());
afterAll(() => embedded.close());

/**
 * Gives every registration an address of its own, as the accounts of earlier tests still exist.
 */
let people = 0;
/**
 * Without `data` this registers a new account; with the `data` of an earlier device it relies on
 * the session kept there. The stored profile id is put on the client here, before any `bootstrap`.
 */
async function open(data?: string) {
  const device = await openDevice(embedded.settings, data);
  const { http, session, platform } = device;
  if (!data) await device.auth.register(`person${++people}@example.org`, 'correct horse');
  const service = new ProfileService(http);
  const profiles = new ProfileStore({ service, http, session, preferences: platform.preferences });
  profiles.loadActiveProfileIdAtStart();
  return { ...device, profiles, data: platform.data };
}
const names = ({ profileList }: ProfileStore) => profileList.map(({ name }) => name);

it('begins with the main profile, and keeps the choice over a restart and an outage', async () => {
  const first = await open();
  await first.profiles.bootstrap();
  const main = first.profiles.active!;
  expect([main.isMain, first.http.currentProfileId]).toEqual([true, main.id]);
  const kid = (await first.profiles.createProfile('Kid'))!;
  // A 503 is not taken as a refusal of the profile, so the kid becomes active here and its id is
  // also stored as pending for the backend.
  embedded.weather.on('/set-active', { status: 503 });
  await first.profiles.commitActiveProfile(kid.id);
  expect(first.profiles.active?.name).toBe('Kid');
  await first.close();

  embedded.weather.on('/api/profiles', { status: 503 });
  const second = await open(first.data);
  expect(second.http.currentProfileId).toBe(kid.id);
  await second.profiles.bootstrap();
  second.profiles.restoreActiveProfile();
  expect(names(second.profiles)).toHaveLength(1); // as the backend told them last
  expect(second.profiles.hasError).toBe(false);

  embedded.weather.clear();
  // The outage list held only the main profile, so `restoreActiveProfile` has just stored that one
  // as the device's choice. The kid comes back through the pending id, which `bootstrap` looks up
  // before the stored choice.
  second.profiles.reset();
  await second.profiles.bootstrap();
  expect(second.profiles.active?.id).toBe(kid.id);
});

const MAIN = { id: 'main', userId: 'u', name: 'Main', isMain: true };
const KID = { id: 'kid', userId: 'u', name: 'Kid' };
const GUEST = { id: 'guest', userId: 'u', name: 'Guest' };
// Columns: what the device stored, what the backend serves as active, and who is active after
// `bootstrap`. With 'kid' stored, a served main profile counts as a fallback and 'kid' stays,
// whereas a served 'guest' wins. 'gone' matches no listed profile, so it counts as no choice.
it.each([
  ['nothing, so that the viewer is asked', null, KID, undefined],
  ['the same', 'kid', KID, 'kid'],
  ['another one, but the backend fell back to the main profile', 'kid', MAIN, 'kid'],
  ['another one', 'kid', GUEST, 'guest'],
  ['one that is gone', 'gone', MAIN, undefined],
  ['one that the backend has no answer for', 'kid', null, undefined],
])('when the device remembers %s', async (_, stored, served, active) => {
  const { profiles, platform } = await open();
  // The key ends in the `userId` of the first listed profile, here 'u', and not in the id of the
  // registered account.
  if (stored) await platform.preferences.set('active_profile_u', stored);
  const answer = (data: unknown) => ({ body: JSON.stringify({ success: true, data }) });
  embedded.weather.on('/api/profiles', answer([MAIN, KID, GUEST]));
  embedded.weather.on('/api/profiles/active', served ? answer(served) : { status: 503 });
  await profiles.bootstrap();
  // In the last row nobody is active, yet the question is not open, because the stored 'kid' is
  // still in the list.
  expect([profiles.active?.id, profiles.isChoiceOpen]).toEqual([active, !active && stored !== 'kid']);
  profiles.restoreActiveProfile();
  expect(profiles.active?.id).toBe(active ?? (stored === 'kid' ? 'kid' : 'main'));
});

it('leaves the viewer who they are, whatever later loads and deletions of others bring', async () => {
  const { profiles, platform } = await open();
  await platform.preferences.set('active_profile_u', 'kid');
  const answer = (data: unknown) => ({ body: JSON.stringify({ success: true, data }) });
  embedded.weather.on('/api/profiles', answer([MAIN, KID, GUEST]));
  embedded.weather.on('/api/profiles/active', answer(KID));
  await profiles.bootstrap();
  // Another device has chosen the guest since.
  embedded.weather.on('/api/profiles/active', answer(GUEST));
  embedded.weather.on('/api/profiles', answer([MAIN, { ...KID, name: 'Teen' }, GUEST]));
  await profiles.bootstrap();
  // An active profile that is still listed is renewed from the list without asking the backend who
  // is active, so the guest is ignored and the new name arrives.
  expect(profiles.active).toMatchObject({ id: 'kid', name: 'Teen' });
  // Now the active profile is missing from the list, and the stored 'kid' cannot be found either,
  // which leaves the main profile.
  embedded.weather.on('/api/profiles', answer([MAIN, GUEST]));
  await profiles.bootstrap();
  expect(profiles.active?.id).toBe('main');
});

it('leaves the question who is watching open when another profile is deleted', async () => {
  const { profiles, platform } = await open();
  await profiles.bootstrap();
  const [, guest] = [await profiles.createProfile('Kid'), (await profiles.createProfile('Guest'))!];
  // The first `bootstrap` activated the only profile and stored it as the choice. Without removing
  // that key, the question would not be open after the reset.
  await platform.preferences.remove(`active_profile_${guest.userId}`);
  profiles.reset();
  await profiles.bootstrap();
  expect(profiles.isChoiceOpen).toBe(true);
  await profiles.deleteProfile(guest.id);
  expect([profiles.active, profiles.isChoiceOpen]).toEqual([null, true]);
});

it('follows the backend when it serves another profile', async () => {
  const { profiles, http } = await open();
  await profiles.bootstrap();
  const main = profiles.active!;
  const kid = (await profiles.createProfile('Kid'))!;
  await profiles.commitActiveProfile(kid.id);
  await new ProfileService(http).deleteProfile(kid.id); // on another device
  // An unrelated request still carries the deleted kid's id. The backend answers for the main
  // profile instead, and the client's fallback event makes the store follow.
  await http.get('/bookmarks');
  expect([profiles.active?.id, http.currentProfileId]).toEqual([main.id, main.id]);
});

it('refuses a profile that another device has deleted, and no longer lists it', async () => {
  const { profiles, http } = await open();
  await profiles.bootstrap();
  const kid = (await profiles.createProfile('Kid'))!;
  await new ProfileService(http).deleteProfile(kid.id);
  const deleted: string[] = [];
  // Listening has to begin before the commit, since the 404 makes the store fetch the list again
  // and report the missing profile before it rejects.
  profiles.deletions.listen((id) => deleted.push(id));
  await expect(profiles.commitActiveProfile(kid.id)).rejects.toMatchObject({ status: 404 });
  expect([profiles.active?.isMain, names(profiles)]).toEqual([true, [profiles.active?.name]]);
  expect(deleted).toEqual([kid.id]);
});

it('reports a profile that another device has deleted while this one was off', async () => {
  const first = await open();
  await first.profiles.bootstrap();
  const kid = (await first.profiles.createProfile('Kid'))!;
  // `createProfile` changes only the list in memory. This second load writes the kid into the
  // stored snapshot, against which the next run compares the backend's answer.
  await first.profiles.bootstrap();
  await new ProfileService(first.http).deleteProfile(kid.id);
  await first.close();

  const { profiles } = await open(first.data);
  const deleted: string[] = [];
  profiles.deletions.listen((id) => deleted.push(id));
  await profiles.bootstrap();
  expect(deleted).toEqual([kid.id]);
});

it('lets a profile be chosen at a host that lacks the call', async () => {
  const { profiles } = await open();
  await profiles.bootstrap();
  const kid = (await profiles.createProfile('Kid'))!;
  // The same status as for a deleted profile, but the list fetched afterwards still contains the
  // kid, so the choice stands.
  embedded.weather.on('/set-active', { status: 404 });
  await profiles.commitActiveProfile(kid.id);
  expect(profiles.active?.name).toBe('Kid');
});

it('sends the choices of one viewer together, and to his profile only', async () => {
  const { profiles, http } = await open();
  await profiles.bootstrap();
  const kid = (await profiles.createProfile('Kid'))!;
  const put = vi.spyOn(http, 'put');
  const main = profiles.active!;
  profiles.recordTrackChoice('a', { subEnabled: true, subLang: 'fr' });
  profiles.recordTrackChoice('b', { subEnabled: false });
  expect(profiles.trackChoiceFor('a')).toEqual({ subEnabled: true, subLang: 'fr' });
  // Switches before the 500 ms timer has run out, so the request must still go to the profile in
  // which the choices were made.
  await profiles.commitActiveProfile(kid.id);
  const sent = () => put.mock.calls.filter(([path]) => !path.endsWith('set-active'));
  await vi.waitFor(() =>
    expect(sent()).toEqual([
      [
        `/profiles/${main.id}`,
        { trackPreferences: { a: { subEnabled: true, subLang: 'fr' }, b: { subEnabled: false } } },
      ],
    ]),
  );
  await profiles.commitActiveProfile(main.id);
  // The profile is taken from the list on return, so this holds only if recording a choice updates
  // the list as well as the active profile.
  expect(profiles.trackChoiceFor('a')).toEqual({ subEnabled: true, subLang: 'fr' });
});

it('keeps a language that was chosen during an outage, also over a restart, and sends it afterwards', async () => {
  const first = await open();
  const { profiles } = first;
  await profiles.bootstrap();
  const [english, french] = ['en', 'fr'].map((audioLang) => ({ subEnabled: false, audioLang }));
  profiles.recordTrackChoice('film', english!);
  await profiles.persistTrackPreferences();
  embedded.weather.on(`/profiles/${profiles.active!.id}`, { status: 503 });
  profiles.recordTrackChoice('film', french!);
  await profiles.persistTrackPreferences();
  // The backend still answers with 'en'; the unsent 'fr' has to be laid over the loaded profile.
  await profiles.bootstrap();
  expect(profiles.trackChoiceFor('film')).toEqual(french);
  await first.close();

  const second = await open(first.data);
  await second.profiles.bootstrap();
  expect(second.profiles.trackChoiceFor('film')).toEqual(french);
  embedded.weather.clear();
  await second.profiles.persistTrackPreferences();
  // Read past the store, whose own profiles would show the unsent choice even if it had not
  // arrived.
  const [backends] = await new ProfileService(second.http).getProfiles();
  expect(backends!.trackPreferences.film).toEqual(french);
});

it('forgets the languages chosen in a deleted profile', async () => {
  const { profiles, http } = await open();
  await profiles.bootstrap();
  const kid = (await profiles.createProfile('Kid'))!;
  await profiles.commitActiveProfile(kid.id);
  // Fails just the first request, so the choice is left waiting when the profile is deleted.
  embedded.weather.on(`/profiles/${kid.id}`, { status: 503, times: 1 });
  profiles.recordTrackChoice('film', { subEnabled: false });
  await profiles.persistTrackPreferences();
  await new ProfileService(http).deleteProfile(kid.id); // on another device
  // The new list lacks the kid, and with it the waiting choice is dropped, so the
  // `persistTrackPreferences` below finds nothing to send.
  await profiles.bootstrap();
  const put = vi.spyOn(http, 'put');
  await profiles.persistTrackPreferences();
  expect(put).not.toHaveBeenCalled();
});

it('chooses anew when the active profile is deleted', async () => {
  const { profiles } = await open();
  await profiles.bootstrap();
  const kid = (await profiles.createProfile('Kid', 'alma'))!;
  await profiles.commitActiveProfile(kid.id);
  expect((await profiles.updateProfile(kid.id, { name: 'Teen' }))?.avatarId).toBe('alma');
  expect(profiles.active?.name).toBe('Teen');
  expect(await profiles.deleteProfile(kid.id)).toBe(true);
  // The stored choice still names the deleted kid, which is no longer listed, so the main profile
  // takes over.
  expect(profiles.active?.isMain).toBe(true);
  expect([...(await profiles.getAvatars()).keys()]).toEqual(['Family', 'Friends']);
});
