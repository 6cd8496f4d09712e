const devicesTab = {
  noDevices: 'No devices seen yet',
  now: 'Now',
} as const;
export default devicesTab;

declare module 'i18next' {
  interface Texts {
    devicesTab: typeof devicesTab;
  }
}
