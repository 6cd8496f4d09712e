/**
 * Explains in English that Korvello's own servers cannot be reached, and what to try. Two
 * questions pick the title: whether a playlist is being added and whether a VPN is active, which
 * gives four keys. The body depends on the first alone. Network and router steps have a Tv
 * variant, while stepVpn serves both kinds of device.
 */
const reachability = {
  title: 'Korvello’s servers cannot be reached',
  titleVpn: 'Your VPN may be blocking Korvello',
  titleAdd: 'No playlist can be added on this network',
  titleAddVpn: 'Your VPN may prevent adding a playlist',
  body: 'You can keep watching, but favourites, progress and suggestions are not updated.',
  bodyAdd: 'Korvello’s servers cannot be reached from this device. Try this:',
  restoreAll: 'What can I do?',
  stepVpn: 'Turn off your VPN, or choose another server in it.',
  stepNetwork: 'Switch between Wi-Fi and mobile data.',
  stepNetworkTv: 'Connect the television to another network, such as your phone’s hotspot.',
  stepBox: 'Restart your router and turn off its web filter.',
  stepBoxTv: 'Restart your router, then the television.',
  stillBlocked: 'Still no connection.',
  retry: 'Try again',
  gotIt: 'Got it',
} as const;
export default reachability;

declare module 'i18next' {
  interface Texts {
    reachability: typeof reachability;
  }
}
