export const withoutBackups = <Version extends { isBackup: boolean }>(versions: readonly Version[]) =>
  versions.filter(({ isBackup }) => !isBackup);
