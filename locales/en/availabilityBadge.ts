const availabilityBadge = {
  available: 'Available',
} as const;
export default availabilityBadge;

declare module 'i18next' {
  interface Texts {
    availabilityBadge: typeof availabilityBadge;
  }
}
