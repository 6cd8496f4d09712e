import { spawn } from 'node:child_process';
import { mkdir, readFile, rename, writeFile } from 'node:fs/promises';
import { homedir } from 'node:os';
import { join } from 'node:path';

const SCHEMES = ['korvello', 'com.korvello.app'];

export const isOurLink = (text: string) => SCHEMES.some((scheme) => text.startsWith(`${scheme}:`));

/** An entry of the launcher's context menu. */
export interface DesktopAction {
  readonly name: string;
  readonly link: string;
}

const TYPES = SCHEMES.map((scheme) => `x-scheme-handler/${scheme}`);

/** Registers `command` with the desktop as the handler of our link schemes. */
export async function registerLinkSchemes(command: string[], actions: readonly DesktopAction[] = []) {
  const folder = join(process.env.XDG_DATA_HOME || join(homedir(), '.local/share'), 'applications');
  const path = join(folder, 'korvello.desktop');
  const entry = desktopEntry(command, actions);
  const before = await readFile(path, 'utf8').catch(() => '');
  if (before === entry) return;
  await mkdir(folder, { recursive: true });
  // The desktop watches the folder and must never read half a file. The titles are for this user's eyes only.
  await writeFile(`${path}.new`, entry, { mode: 0o600 });
  await rename(`${path}.new`, path);
  if (before.startsWith(desktopEntry(command, []))) return;
  // Without these tools the desktop finds the file when it next reads the folder.
  spawn('update-desktop-database', [folder], { stdio: 'ignore' }).on('error', () => {});
  spawn('xdg-mime', ['default', 'korvello.desktop', ...TYPES], { stdio: 'ignore' }).on('error', () => {});
}

/** The text of the desktop file. The actions come from the television layout, so they open that. */
export function desktopEntry(command: string[], actions: readonly DesktopAction[]) {
  const exec = command.map(quoted).join(' ');
  const ids = actions.map((_, at) => `resume-${at + 1}`);
  return [
    '[Desktop Entry]',
    'Type=Application',
    'Name=Korvello',
    `Exec=${exec} %u`,
    `MimeType=${TYPES.join(';')};`,
    'Categories=AudioVideo;Player;TV;',
    ...(ids.length > 0 ? [`Actions=${ids.join(';')};`] : []),
    ...actions.flatMap(({ name, link }, at) => [
      '',
      `[Desktop Action ${ids[at]}]`,
      `Name=${escaped(name)}`,
      `Exec=${exec} --tv ${quoted(link)}`,
    ]),
    '',
  ].join('\n');
}

/** A title comes from a playlist, and a line break in it could otherwise add a command of its own. */
const escaped = (text: string) =>
  text
    .replace(/[\p{Cc}\p{Cs}\p{Zl}\p{Zp}\p{Noncharacter_Code_Point}]+/gu, ' ')
    .trim()
    .replaceAll('\\', '\\\\');

/** Backslashes are escaped twice: once for the desktop file's string syntax and once for the command line. */
const quoted = (word: string) =>
  `"${word
    .replace(/["`$\\]/g, '\\$&')
    .replaceAll('\\', '\\\\')
    .replaceAll('%', '%%')}"`;
