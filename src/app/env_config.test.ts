/*
 * Checks how the launch settings become an environment, a backend address and the answer to
 * whether anyone can sign in.
 */
import { expect, it } from 'vitest';
import { createEnvConfig } from './env_config.ts';

// Case does not matter, and a name that is not recognised, such as "qa", ends as development,
// where analytics and crash reports are off.
it.each([
  ['production', 'production'],
  ['PROD', 'production'],
  ['Staging', 'preprod'],
  ['preProd', 'preprod'],
  ['qa', 'development'],
  ['', 'development'],
])('reads the environment "%s" as %s', (name, environment) => {
  expect(createEnvConfig({ environment: name, settings: {} }).environment).toBe(environment);
});

it.each([
  [undefined, 'http://localhost:3000/api'],
  ['', 'http://localhost:3000/api'],
  ['https://tv.example', 'https://tv.example/api'],
  ['https://tv.example/', 'https://tv.example/api'],
])('with the backend at "%s" asks at %s', (address, asked) => {
  // With `undefined` the key is left out altogether, which is a separate case from an empty text.
  // Both must lead to the development address.
  const settings = address === undefined ? {} : { KORVELLO_API_URL: address };
  expect(createEnvConfig({ environment: 'production', settings }).backendApiBase).toBe(asked);
});

it.each([
  ['https://accounts.example', 'key', true],
  ['', 'key', false],
  ['https://accounts.example', '', false],
  ['https://your-project.example', 'key', false],
  ['https://YOUR-PREPROD.example', 'key', false],
  ['https://accounts.example', 'your-anon-key', false],
  ['https://accounts.example', 'YOUR_PREPROD_KEY', false],
])('accounts at "%s" with the key "%s": usable %s', (address, key, isUsable) => {
  const settings = { KORVELLO_ACCOUNTS_URL: address, KORVELLO_ACCOUNTS_KEY: key };
  expect(createEnvConfig({ environment: 'production', settings }).hostedAuthConfigured).toBe(isUsable);
});
