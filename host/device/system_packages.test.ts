import { expect, it } from 'vitest';
import { installCommand, readDistribution } from './system_packages.mjs';

it.each([
  ['Debian', 'ID=debian', 'apt install libmpv2 chromium'],
  ['Ubuntu', 'ID=ubuntu\nID_LIKE=debian', 'apt install libmpv2 chromium-browser'],
  ['Mint', 'ID=linuxmint\nID_LIKE="ubuntu debian"', 'apt install libmpv2 chromium'],
  ['Fedora', 'NAME="Fedora Linux"\nVERSION_ID=42\nID=fedora', 'dnf install mpv-libs chromium'],
  ['Manjaro', 'ID=manjaro\nID_LIKE=arch', 'pacman -S mpv chromium'],
  ['Tumbleweed', 'ID="opensuse-tumbleweed"\nID_LIKE="opensuse suse"', 'zypper install libmpv2 chromium'],
])('names the packages of %s', (_, osRelease, command) => {
  const distribution = readDistribution(osRelease)!;
  expect(installCommand([distribution.libmpv, distribution.browser], distribution)).toContain(command);
});

it('knows no package of an unknown distribution', () => {
  expect(readDistribution('ID=nixos\nID_LIKE=""')).toBeNull();
});
