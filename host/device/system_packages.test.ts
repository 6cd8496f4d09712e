import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, it, vi } from 'vitest';
import { installCommand, libmpvPackage, readDistribution } from './system_packages.mjs';

it.each([
  ['Debian', 'ID=debian', 'apt install libmpv2 chromium chromium-sandbox'],
  ['Ubuntu', 'ID=ubuntu\nID_LIKE=debian', 'apt install libmpv2 chromium-browser'],
  ['Mint', 'ID=linuxmint\nID_LIKE="ubuntu debian"', 'apt install libmpv2 chromium'],
  ['Fedora', 'NAME="Fedora Linux"\nVERSION_ID=42\nID=fedora', 'dnf install mpv-libs chromium'],
  ['Manjaro', 'ID=manjaro\nID_LIKE=arch', 'pacman -S mpv chromium'],
  ['Tumbleweed', 'ID="opensuse-tumbleweed"\nID_LIKE="opensuse suse"', 'zypper install libmpv2 chromium'],
])('names the packages of %s', (_, osRelease, command) => {
  const distribution = readDistribution(osRelease)!;
  expect(installCommand([distribution.libmpv, distribution.browser], distribution)).toContain(command);
});

it.each([
  ['both', 'libmpv*', 'libmpv2'],
  ['only the former one', 'libmpv1', 'libmpv1'],
  ['neither yet', 'nothing', 'libmpv2'],
])('takes the package of libmpv from apt, which knows %s', (_, known, expected) => {
  const programs = mkdtempSync(join(tmpdir(), 'korvello-apt-'));
  const script = `#!/bin/sh\ncase "$2" in ${known}) ;; *) exit 100 ;; esac\n`;
  writeFileSync(join(programs, 'apt-cache'), script, { mode: 0o755 });
  vi.stubEnv('PATH', programs);
  expect(libmpvPackage(readDistribution('ID=ubuntu'))).toBe(expected);
  rmSync(programs, { recursive: true });
});

it('knows no package of an unknown distribution', () => {
  expect(readDistribution('ID=nixos\nID_LIKE=""')).toBeNull();
});
