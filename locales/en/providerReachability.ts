/**
 * Explains that the user's provider, not Korvello, is out of reach. With a VPN active, bodyVpn
 * replaces the general guess with that likelier cause.
 */
const providerReachability = {
  title: 'Your provider cannot be reached',
  body: 'Its server may be down, or your network may be blocking it.',
  bodyVpn: 'A VPN is active, and some providers refuse those. Try without it.',
  report: 'Report',
  detailFailed: 'Your provider did not send the details. It may be busy or out of reach.',
} as const;
export default providerReachability;

declare module 'i18next' {
  interface Texts {
    providerReachability: typeof providerReachability;
  }
}
