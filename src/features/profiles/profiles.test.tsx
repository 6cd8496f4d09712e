import { fireEvent, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { renderSignedIn } from '#app/testing/render_signed_in.tsx';
import { pathTo } from '#core/net/path_to.ts';
import { fadeInRoute } from '#kit/navigation/routes.tsx';
import { addTestPlaylist, demoPlaylist } from '#local-services/testing.ts';
import { ProfileSelection } from './screens/profile_selection.tsx';

/** The main profile is active and has the bookmark "Main's"; the profile "Kid" has "Kid's". */
async function openFamily(page: Parameters<typeof renderSignedIn>[0] = null) {
  const app = await renderSignedIn(page);
  const { profiles, http, bookmarks, lifeCycles, profileSwitcher, playlists, liveTv, navigator } =
    app.services;
  const [main, kid] = [profiles.active!, (await profiles.createProfile('Kid'))!];
  const asKid = { headers: { 'X-Profile-Id': kid.id } };
  await http.post('/bookmarks', { streamId: 2, mediaType: 'movie', title: "Kid's" }, asKid);
  await bookmarks.addBookmarkItem({ streamId: 1, mediaType: 'movie', title: "Main's" });
  const resetFor: (string | undefined)[] = [];
  lifeCycles.add({ resetForProfile: () => resetFor.push(profiles.active?.name) });
  return {
    ...app,
    profiles,
    http,
    bookmarks,
    profileSwitcher,
    playlists,
    liveTv,
    navigator,
    main,
    kid,
    asKid,
    resetFor,
    titles: () => bookmarks.bookmarks.map(({ title }) => title),
  };
}

it('queues switches, and compares "already active" with the last one queued', async () => {
  const { profileSwitcher, main, kid, resetFor, titles, weather } = await openFamily();
  // The choice holds although the backend does not hear of it.
  weather.on('/set-active', { status: 503, times: 1 });
  const results = [main.id, kid.id, kid.id, 'deleted', main.id].map((id) =>
    profileSwitcher.switchProfile(id),
  );
  expect(await Promise.all(results)).toEqual([true, true, true, false, true]);
  expect([resetFor, titles()]).toEqual([['Kid', 'Main'], ["Main's"]]);
});

it.each(['here', 'on another device'])(
  'reloads everything when the active profile is deleted %s',
  async (where) => {
    const { profileSwitcher, profiles, bookmarks, call, kid, resetFor, titles } = await openFamily();
    await profileSwitcher.switchProfile(kid.id);
    expect(titles()).toEqual(["Kid's"]);
    if (where === 'here') await profiles.deleteProfile(kid.id);
    else await call(`DELETE /profiles/${kid.id}`).then(() => bookmarks.loadBookmarks());
    await vi.waitFor(() =>
      expect([resetFor, titles(), profileSwitcher.state.phase]).toEqual([
        ['Kid', 'Main'],
        ["Main's"],
        'success',
      ]),
    );
  },
);

it('keeps the viewer on return, in another language and in the picker, whoever was chosen elsewhere', async () => {
  const { profileSwitcher, profiles, services, weather, kid, resetFor } = await openFamily();
  await profileSwitcher.switchProfile(kid.id);
  const guest = await profiles.createProfile('Guest');
  weather.on('/profiles/active', { body: JSON.stringify({ success: true, data: guest }) });
  const load = vi.spyOn(profiles, 'bootstrap');
  void services.lifeCycles.refreshOnReturn();
  await services.appLanguage.change('fr');
  await vi.waitFor(() => expect(load).toHaveBeenCalledTimes(2));
  void services.navigator.push(<ProfileSelection playlists={[]} onComplete={() => {}} />, fadeInRoute);
  await screen.findByRole('button', { name: 'Guest' });
  await Promise.all(load.mock.results.map(({ value }) => value));
  expect([profiles.active?.name, resetFor]).toEqual(['Kid', ['Kid']]);
});

it("opens the new profile's own playlist", async () => {
  const { profileSwitcher, playlists, liveTv, http, call, embedded, kid, asKid, playlistId } =
    await openFamily();
  const other = await addTestPlaylist(
    call,
    demoPlaylist(embedded.settings.KORVELLO_DEMO_ADDRESS, { name: 'Other', type: 'M3U' }),
  );
  await http.put(pathTo('/playlists/:id/set-active', { id: playlistId }));
  await http.put(pathTo('/playlists/:id/set-active', { id: other }), undefined, asKid);
  await profileSwitcher.switchProfile(kid.id);
  expect([playlists.activePlaylist?.id, liveTv.activePlaylistId]).toEqual([other, other]);
  await vi.waitFor(() => expect(liveTv.channels).not.toHaveLength(0));
});

it('finishes a slow switch after Back, and lets the viewer choose again', async () => {
  const onComplete = vi.fn();
  const app = await openFamily(<ProfileSelection playlists={[]} onComplete={onComplete} />);
  const { profiles, profileSwitcher, navigator, titles } = app;
  const commit = profiles.commitActiveProfile.bind(profiles);
  const goOn = new Promise<() => void>((resolve) =>
    vi
      .spyOn(profiles, 'commitActiveProfile')
      .mockImplementationOnce((id) => new Promise<void>(resolve).then(() => commit(id))),
  );
  fireEvent.click(await screen.findByRole('button', { name: 'Kid' }));
  const release = await goOn;
  navigator.back();
  release();
  await vi.waitFor(() => expect([profileSwitcher.state.phase, titles()]).toEqual(['success', ["Kid's"]]));
  expect(onComplete).not.toHaveBeenCalled();

  fireEvent.click(await screen.findByRole('button', { name: 'Main' }));
  await vi.waitFor(() => expect(onComplete).toHaveBeenCalledOnce());
  expect(titles()).toEqual(["Main's"]);
});

it('moves the focus of a television to the profile that was just added', async () => {
  await renderSignedIn(<ProfileSelection playlists={[]} onComplete={() => {}} />, {
    launch: { isTelevision: true },
  });
  fireEvent.click(await screen.findByRole('button', { name: 'Add profile' }));
  fireEvent.change(await screen.findByRole('textbox'), { target: { value: 'Kid' } });
  fireEvent.click(screen.getByRole('button', { name: 'Create' }));
  await screen.findByRole('heading', { name: 'Change avatar' });
  fireEvent.click(screen.getAllByRole('button')[0]!);
  await vi.waitFor(() => expect(document.activeElement).toBe(screen.getByRole('button', { name: 'Kid' })));
});

it('changes the picture of a profile without undoing the name given on another device', async () => {
  const { call, kid } = await openFamily(<ProfileSelection playlists={[]} onComplete={() => {}} />);
  fireEvent.click(await screen.findByRole('button', { name: 'Edit Kid' }));
  await call(`PUT /profiles/${kid.id}`, { name: 'Robin' });
  fireEvent.click(await screen.findByRole('button', { name: 'Alma' }));
  fireEvent.click(screen.getByRole('button', { name: 'Save' }));
  await screen.findByRole('button', { name: 'Robin' });
});

it('keeps the form after a refused save, and shows the new name in the picker', async () => {
  const { weather } = await openFamily(<ProfileSelection playlists={[]} onComplete={() => {}} />);
  fireEvent.click(await screen.findByRole('button', { name: 'Edit Kid' }));
  fireEvent.change(await screen.findByRole('textbox', { name: 'Profile name' }), {
    target: { value: ' Robin ' },
  });
  weather.on('/profiles/', { method: 'PUT', status: 503, times: 1 });
  fireEvent.click(screen.getByRole('button', { name: 'Save' }));
  await screen.findByText('The profile could not be changed');
  fireEvent.click(screen.getByRole('button', { name: 'Save' }));
  await screen.findByRole('button', { name: 'Robin' });
});
