/** Offered while the backend has never told its own list. */
export const BUILT_IN_COUNTRIES = {
  ...{ FR: 'France', GB: 'United Kingdom', DE: 'Germany', ES: 'Spain', IT: 'Italy', PT: 'Portugal' },
  ...{ NL: 'Netherlands', BE: 'Belgium', CH: 'Switzerland', AT: 'Austria', PL: 'Poland', TR: 'Türkiye' },
  ...{ GR: 'Greece', SE: 'Sweden', NO: 'Norway', DK: 'Denmark', RO: 'Romania', IE: 'Ireland' },
  ...{ RS: 'Serbia', HR: 'Croatia', RU: 'Russia' },
  ...{ US: 'USA', BR: 'Brazil', MX: 'Mexico', AR: 'Argentina', CO: 'Colombia', CL: 'Chile', CA: 'Canada' },
  ...{ MA: 'Morocco', DZ: 'Algeria', TN: 'Tunisia', EG: 'Egypt', SA: 'Saudi Arabia', AE: 'UAE' },
  ...{ NG: 'Nigeria', ZA: 'South Africa', CI: "Côte d'Ivoire", SN: 'Senegal', CM: 'Cameroon' },
  ...{ JP: 'Japan', KR: 'South Korea', CN: 'China', IN: 'India', AU: 'Australia', NZ: 'New Zealand' },
};
