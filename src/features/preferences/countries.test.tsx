import { afterAll, afterEach, beforeAll, expect, it, vi } from 'vitest';
import { renderApp } from '#app/testing/render_app.tsx';
import { type Services, startServices } from '#local-services/index.ts';
import { MemoryStore } from '#local-services/store.ts';
import { Failure } from '#platform/contract.ts';

let embedded: Services;
beforeAll(async () => {
  embedded = await startServices({ store: new MemoryStore(), accounts: { confirmsAddresses: false } });
});
afterAll(() => embedded.close());
afterEach(() => embedded.weather.clear());

const COUNTRY = '/preferences/tv-country';
const LIST = '/preferences/countries';

async function openAs(name: string) {
  const { services, platform } = await renderApp('', { launch: { settings: embedded.settings } });
  const register = (user: string) => services.auth.register(`${user}@example.org`, 'correct horse');
  await register(name);
  const atBackend = async () => (await services.http.get(COUNTRY)).json();
  return { services, platform, register, atBackend, countries: services.countries };
}

it('names the country from the best list to be had, in the language of the viewer', async () => {
  const { countries, services } = await openAs('ada');
  expect(countries.selectedCountryName).toBe('FR');
  await countries.setTvCountry('LU');
  embedded.weather.on(LIST, { body: '<html>', times: 1 });
  await countries.ensureCountriesLoaded();
  expect([countries.countries.length, countries.selectedCountryName]).toEqual([45, 'LU']);
  await countries.ensureCountriesLoaded();
  expect(countries.selectedCountryName).toBe('Luxembourg');

  embedded.weather.on(LIST, { status: 500 });
  await services.appLanguage.change('es');
  await countries.ensureCountriesLoaded();
  expect(countries.selectedCountryName).toBe('Luxembourg');
  embedded.weather.clear();
  await countries.ensureCountriesLoaded();
  expect(countries.selectedCountryName).toBe('Luxemburgo');
  const found = (query: string) => countries.filterCountries(query).map(({ code }) => code);
  expect([found('BELGI '), found('gb')]).toEqual([['BE'], ['GB']]);
});

it('holds a choice that the backend refuses, and takes back one that the device cannot store', async () => {
  const { countries, services, atBackend } = await openAs('bea');
  embedded.weather.on(COUNTRY, { status: 500 });
  expect(await countries.setTvCountry('IT')).toBe(true);
  await countries.loadTvCountry();
  expect(countries.countryCode).toBe('IT');
  embedded.weather.clear();
  await countries.loadTvCountry();
  expect([countries.countryCode, await atBackend()]).toMatchObject(['IT', { tvCountryCode: 'IT' }]);
  vi.spyOn(services.platform.preferences, 'set').mockRejectedValue(new Failure('other'));
  expect(await countries.setTvCountry('DE')).toBe(false);
  expect(countries.countryCode).toBe('IT');
});

it('keeps the last choice, however slow the reads and changes around it are', async () => {
  const { countries, atBackend } = await openAs('cleo');
  const read = embedded.weather.hold(COUNTRY, { method: 'GET', times: 1 });
  const reading = countries.loadTvCountry();
  await read.arrived;
  const chosen = countries.setTvCountry('DE');
  read.release();
  await Promise.all([reading, chosen]);
  expect(countries.countryCode).toBe('DE');

  const change = embedded.weather.hold(COUNTRY, { method: 'PUT', times: 1 });
  const slow = countries.setTvCountry('IT');
  await change.arrived;
  const underWay = [slow, countries.setTvCountry('ES'), countries.loadTvCountry()];
  change.release();
  await Promise.all(underWay);
  expect(countries.countryCode).toBe('ES');
  expect(await atBackend()).toMatchObject({ tvCountryCode: 'ES' });
});

it('sends a choice after a restart whose turn had not come before', async () => {
  const { countries, platform } = await openAs('fay');
  const read = embedded.weather.hold(COUNTRY, { method: 'GET' });
  void countries.loadTvCountry();
  await read.arrived;
  void countries.setTvCountry('BE');
  await vi.waitFor(() => expect(platform.callsUnderWay().join()).not.toContain('preferences'));
  await platform.stop();
  read.release();
  embedded.weather.clear();

  const { services } = await renderApp('', {
    launch: { settings: embedded.settings },
    data: platform.data,
  });
  await services.countries.loadTvCountry();
  expect(services.countries.countryCode).toBe('BE');
  expect((await services.http.get(COUNTRY)).json()).toMatchObject({ tvCountryCode: 'BE' });
});

it('hands nothing that is under way to the next user', async () => {
  const { countries, services, register, atBackend } = await openAs('dora');
  const change = embedded.weather.hold(COUNTRY, { method: 'PUT', times: 1 });
  const slow = countries.setTvCountry('IT');
  await change.arrived;
  const underWay = [slow, countries.setTvCountry('ES'), countries.loadTvCountry()];
  await services.auth.signOut();
  await register('emma');
  change.release();
  await Promise.all(underWay);
  expect(countries.countryCode).toBe('FR');
  expect(await atBackend()).toMatchObject({ tvCountryCode: 'FR' });
});
