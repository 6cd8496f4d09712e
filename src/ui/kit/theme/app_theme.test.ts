/*
 * Reads theme.css as text and compares its hex colours with `AppTheme`, so a colour changed on one
 * side only fails.
 */
import { readFileSync } from 'node:fs';
import { expect, it } from 'vitest';
import { AppTheme } from './app_theme.ts';

it('has the same colours for code and for styles', () => {
  const css = readFileSync(new URL('./theme.css', import.meta.url), 'utf8');
  // `--soft-text-colour` becomes `softTextColour`.
  const properties = [...css.matchAll(/--([\w-]+-colour): (#\w+);/g)].map(([, name, colour]) => [
    name!.replace(/-(\w)/g, (_, letter: string) => letter.toUpperCase()),
    colour,
  ]);
  expect(Object.fromEntries(properties)).toEqual(AppTheme);
});
