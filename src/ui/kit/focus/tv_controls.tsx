/*
 * Draws the basic controls of the television screens. Those that take the focus are built on
 * `TvFocusable`, which deals with keys and focus. The button and the section tile get the focus
 * state back through a draw function and reduce it, with their other states, to one
 * `data-variant`, while the landscape card leaves its ring to the `card` variant. Lengths come in
 * unscaled and go through `tvScaled` where they are drawn.
 */
import type { ReactNode } from 'react';
import { TvNetworkImage } from '../images/tv_network_image.tsx';
import { tvScaled } from '../layout/tv_scale.ts';
import { AppIcon, type Glyph } from '../theme/app_icon.tsx';
import logo from '../theme/logo.svg';
import { tvTextStyle } from '../theme/tv_text_style.ts';
import { TvCardCaption } from '../tv_detail/tv_card_caption.tsx';
import type { FocusNode } from './focus_node.ts';
import styles from './tv_controls.module.css';
import { TvFocusable } from './tv_focusable.tsx';

/** All lengths here follow the television's scale factor. */

/** Without `onPressed` it is disabled: it takes the focus and does nothing. */
export const TvButton = ({
  label,
  icon,
  onPressed,
  onLongPress,
  focusNode,
  primary = false,
  autofocus,
  height = 52,
  fontSize = 19,
}: {
  label: string;
  icon?: Glyph | undefined;
  /**
   * Its absence also picks the look. The focus wins over disabled and disabled over primary, so a
   * primary button without an action looks disabled until it is focused. The style sets `color` to
   * undefined after the text style, which leaves the colour to the stylesheet.
   */
  onPressed?: (() => void) | undefined;
  onLongPress?: (() => void) | undefined;
  focusNode?: FocusNode | undefined;
  /** Marks the page's main action. */
  primary?: boolean | undefined;
  autofocus?: boolean | undefined;
  height?: number;
  /**
   * The icon is one unit smaller than the text: 18 for the default 19, before scaling.
   */
  fontSize?: number;
}) => (
  <TvFocusable
    variant="button"
    onActivate={onPressed}
    onLongPress={onLongPress}
    focusNode={focusNode}
    autofocus={autofocus}
  >
    {(focused) => (
      <span
        className={styles.button}
        data-variant={focused ? 'focused' : !onPressed ? 'disabled' : primary ? 'primary' : undefined}
        style={{
          ...tvTextStyle({ size: fontSize, weight: 700 }),
          color: undefined,
          height: tvScaled(height),
        }}
      >
        {icon && <AppIcon glyph={icon} size={tvScaled(fontSize - 1)} />}
        <span>{label}</span>
      </span>
    )}
  </TvFocusable>
);

/** An entry in a side list that selects the content next to it. */
export const TvSectionTile = ({
  label,
  selected,
  autofocus,
  onFocus,
  onActivate,
}: {
  label: string;
  selected: boolean;
  autofocus?: boolean | undefined;
  /**
   * Called on gaining the focus only; the loss that `onFocusChange` also reports is dropped.
   */
  onFocus?: (() => void) | undefined;
  onActivate?: (() => void) | undefined;
}) => (
  <TvFocusable
    variant="row"
    onFocusChange={(focused) => focused && onFocus?.()}
    autofocus={autofocus}
    onActivate={onActivate}
  >
    {(focused) => (
      <span
        className={styles.sectionTile}
        data-variant={focused ? 'focused' : selected ? 'selected' : undefined}
        style={{ ...tvTextStyle({ size: 18, weight: 600 }), color: undefined }}
      >
        <span>{label}</span>
      </span>
    )}
  </TvFocusable>
);

/**
 * `TvLandscapeCard` takes out the title, detail and size and spreads the rest onto `TvFocusable`,
 * so a field added here reaches that component unless it is taken out too. The title is both the
 * caption and the accessible name.
 */
interface TvCardProps {
  title?: string | undefined;
  /** A short fact below the title. */
  detail?: string | null | undefined;
  width: number;
  /**
   * Of the picture alone. The caption comes below it and makes the whole card taller.
   */
  height: number;
  focusNode?: FocusNode | undefined;
  autofocus?: boolean | undefined;
  onActivate?: (() => void) | undefined;
  onLongPress?: (() => void) | undefined;
  onFocusChange?: ((focused: boolean) => void) | undefined;
}

/** A focusable landscape box with a title below it. */
export const TvLandscapeCard = ({
  children,
  title,
  detail,
  width,
  height,
  ...focusable
}: TvCardProps & { children: ReactNode }) => (
  <div className={styles.card} style={{ width: tvScaled(width) }}>
    <TvFocusable variant="card" label={title} {...focusable}>
      <div className={styles.picture} style={{ height: tvScaled(height) }}>
        {children}
      </div>
    </TvFocusable>
    {title && <TvCardCaption name={title} detail={detail} />}
  </div>
);

/** A team crest or channel logo, with initials as the fallback. */
export const TvLogoBadge = ({
  name,
  address,
  size,
}: {
  name: string;
  /**
   * Null, undefined and an empty string all lead to the initials.
   */
  address?: string | null | undefined;
  /**
   * Unscaled. The box is scaled here, but the image gets the plain number. Initials take 0.26 of
   * it, so a badge of 50 has text of size 13.
   */
  size: number;
}) => (
  <span className={styles.badge} style={{ width: tvScaled(size), height: tvScaled(size) }}>
    {address ? (
      <TvNetworkImage
        address={address}
        width={size}
        height={size}
        fit="contain"
        placeholderColour="transparent"
      />
    ) : (
      <b style={tvTextStyle({ size: size * 0.26, weight: 700 })}>{initialsOf(name)}</b>
    )}
  </span>
);

/**
 * `filter(Boolean)` drops the empty strings that `split` yields for spaces at either end; without
 * it the first letter would be undefined and `toUpperCase` would throw. Spreading the word splits
 * it by code point, so a character made of two UTF-16 units stays whole. " north  park club" gives
 * "NP", and a blank name gives an empty string.
 */
export const initialsOf = (name: string) =>
  name
    .split(/\s+/)
    .filter(Boolean)
    .slice(0, 2)
    .map((word) => [...word][0]!.toUpperCase())
    .join('');

/** A small label with an optional activity dot. */
export const TvTag = ({
  text,
  textColour,
  background,
  dot = false,
  fontSize,
}: {
  text: string;
  textColour: string;
  background: string;
  dot?: boolean;
  fontSize: number;
}) => (
  <span
    className={styles.tag}
    style={{ ...tvTextStyle({ size: fontSize, weight: 700, colour: textColour }), background }}
  >
    {dot && <i />}
    {text}
  </span>
);

/**
 * The value is clamped before it becomes a width: 0.4 fills 40%, 1.3 stays at 100% and -0.2 at 0%,
 * so the fill cannot outgrow its track.
 */
export const TvProgressBar = ({
  value,
  height,
  fill,
  track,
}: {
  /** 0 to 1. */
  value: number;
  height: number;
  fill: string;
  track: string;
}) => (
  <div className={styles.progress} style={{ height: tvScaled(height), background: track }}>
    <i style={{ width: `${Math.min(Math.max(value, 0), 1) * 100}%`, background: fill }} />
  </div>
);

/** A small application logo. */
export const TvMiniLogo = ({ size }: { size: number }) => (
  <img src={logo} alt="" style={{ width: tvScaled(size), height: tvScaled(size) }} />
);
