import './theme.css';

/**
 * The colours as text, for canvases and for arguments. Styles use the custom properties of theme.css, which
 * have the same names: `var(--accent-colour)`.
 */
export const AppTheme = {
  accentColour: '#7b73ff',
  lightAccentColour: '#9790ff',
  /** Selected or primary, not focused. */
  selectionColour: '#6258e8',
  /** Text and icons on a focused, white surface. */
  inkColour: '#0b0d13',

  pageColour: '#0d1117',
  sheetColour: '#0f1419',
  tvPageColour: '#080c14',

  tvCardColour: '#141a24',
  /** Also the placeholder colour for pictures. */
  panelColour: '#1e2433',
  cardColour: '#1a1f2e',

  textColour: '#ffffff',
  softTextColour: '#d7dae7',
  secondaryTextColour: '#b4b8d5',
  mutedTextColour: '#8388ac',

  goodColour: '#06d6a0',
  warningColour: '#ffb627',
  errorColour: '#ef476f',
  pendingColour: '#00b4d8',
  /** Live and destructive. */
  liveColour: '#ef4444',
  amberColour: '#f59e0b',
  favouriteColour: '#ff6b9d',
  goldColour: '#ffd166',
} as const;
