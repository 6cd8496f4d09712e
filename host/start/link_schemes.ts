import { spawn } from 'node:child_process';
import { mkdir, readFile, writeFile } from 'node:fs/promises';
import { homedir } from 'node:os';
import { join } from 'node:path';

const SCHEMES = ['korvello', 'com.korvello.app'];

export const isOurLink = (text: string) => SCHEMES.some((scheme) => text.startsWith(`${scheme}:`));

/** Registers `command` with the desktop as the handler of our link schemes. */
export async function registerLinkSchemes(command: string[]) {
  const folder = join(process.env.XDG_DATA_HOME || join(homedir(), '.local/share'), 'applications');
  const path = join(folder, 'korvello.desktop');
  const types = SCHEMES.map((scheme) => `x-scheme-handler/${scheme}`);
  const entry = [
    '[Desktop Entry]',
    'Type=Application',
    'Name=Korvello',
    `Exec=${command.map(quoted).join(' ')} %u`,
    `MimeType=${types.join(';')};`,
    'Categories=AudioVideo;Player;TV;',
    '',
  ].join('\n');
  if ((await readFile(path, 'utf8').catch(() => '')) === entry) return;
  await mkdir(folder, { recursive: true });
  await writeFile(path, entry);
  // Without these tools the desktop finds the file when it next reads the folder.
  spawn('update-desktop-database', [folder], { stdio: 'ignore' }).on('error', () => {});
  spawn('xdg-mime', ['default', 'korvello.desktop', ...types], { stdio: 'ignore' }).on('error', () => {});
}

/** Backslashes are escaped twice: once for the desktop file's string syntax and once for the command line. */
const quoted = (word: string) =>
  `"${word
    .replace(/["`$\\]/g, '\\$&')
    .replaceAll('\\', '\\\\')
    .replaceAll('%', '%%')}"`;
