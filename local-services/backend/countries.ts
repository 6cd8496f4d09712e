/** The countries that a viewer can choose. */
export const COUNTRIES =
  'FR BE CH LU CA US GB IE AU NZ ES MX AR CO CL PE PT BR AO MZ MA DZ TN EG SA AE QA KW LB JO IQ DE AT IT NL DK SE NO FI PL CZ RO GR TR RS HR HU RU SN CI CM NG IN CN JP KR ZA'.split(
    ' ',
  );
