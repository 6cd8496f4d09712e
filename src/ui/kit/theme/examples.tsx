/*
 * Gallery pages for the theme: colours, custom properties, text styles and icons. Colours and
 * icons are listed from the exported data, and veils, corners and sizes from the style sheets
 * loaded in the page, so a new entry shows up without a change here. Only the text styles are
 * written out by hand.
 */
import type { CSSProperties } from 'react';
import type { Examples } from '../gallery/examples.ts';
import {
  rankStyle,
  responsiveBodyStyle,
  responsiveTitleStyle,
  sectionTitleStyle,
} from '../gallery/text_styles.ts';
import { useKit } from '../kit_services.ts';
import { AppIcon, GLYPH_NAMES } from './app_icon.tsx';
import { AppTheme } from './app_theme.ts';
import styles from './examples.module.css';
import { tvTextStyle } from './tv_text_style.ts';

const Colours = () => (
  <ul className={styles.swatches}>
    {Object.entries(AppTheme).map(([name, colour]) => (
      <li key={name}>
        <i style={{ background: colour }} />
        {name.replace('Colour', '')}
      </li>
    ))}
  </ul>
);

/** The names in theme.css that begin like this. */
const namesLike = (start: string) =>
  [...document.styleSheets]
    .flatMap(({ cssRules }) => [...cssRules])
    .flatMap((rule) => (rule instanceof CSSStyleRule ? [...rule.style] : []))
    .filter((name) => name.startsWith(start) && name !== '--text-colour');

const Steps = () => {
  // Picks the set of corners and text sizes for this device. On touch, `--` plus `text-` also
  // matches `--text-colour`, which is why `namesLike` leaves that one out.
  const layout = useKit().device.isTvDevice ? '--tv-' : '--';
  // `styleOf` gets a reference such as `var(--veil-20)` rather than the value, so the browser
  // resolves it and the swatch follows the theme.
  const swatches = (start: string, styleOf: (value: string) => CSSProperties) => (
    <ul className={styles.swatches}>
      {namesLike(start).map((name) => (
        <li key={name}>
          <i style={styleOf(`var(${name})`)} />
          {name}
        </li>
      ))}
    </ul>
  );
  // The corner swatches also need a background, or their rounding could not be seen.
  return (
    <div className={styles.texts}>
      {swatches('--veil-', (background) => ({ background }))}
      {swatches(`${layout}radius-`, (borderRadius) => ({ borderRadius, background: 'var(--veil-20)' }))}
      {namesLike(`${layout}text-`).map((name) => (
        <p key={name} style={{ fontSize: `var(${name})` }}>
          {name}
        </p>
      ))}
    </div>
  );
};

/**
 * Samples use fixed styles, so the television text can be compared on any device. The rank sets
 * its size after the spread, so that 64 wins.
 */
const TextStyles = () => (
  <div className={styles.texts}>
    <p style={sectionTitleStyle({ isTvDevice: false, large: true })}>Section title, large</p>
    <p style={sectionTitleStyle({ isTvDevice: false })}>Section title</p>
    <p style={responsiveTitleStyle}>Responsive title</p>
    <p style={responsiveBodyStyle}>Responsive body text</p>
    <p style={tvTextStyle({ size: 20, weight: 600, tabularFigures: true })}>Television text, 20 · 11:08</p>
    <p style={{ ...rankStyle, fontSize: 64 }}>1 2 3</p>
  </div>
);

const Icons = () => (
  <ul className={styles.icons}>
    {GLYPH_NAMES.map((glyph) => (
      <li key={glyph}>
        <AppIcon glyph={glyph} />
        {glyph}
      </li>
    ))}
  </ul>
);

/**
 * The keys are the captions; `satisfies` checks the shape without widening it.
 */
export default {
  Colours,
  'Veils, corners and text sizes': Steps,
  'Text styles': TextStyles,
  AppIcon: Icons,
} satisfies Examples;
