/*
 * Draws the round buttons, people and posters of television detail pages. Each focusable one takes
 * out the props that it draws and hands the rest to `TvFocusable`, which tells the button whether
 * it has the focus. Person and poster tiles put a picture in a focus frame and a caption below it.
 * Lengths arrive in design units and are scaled on the way to the style.
 */
import type { ReactNode } from 'react';
import type { TitleLook } from '#core/titles.ts';
import type { FocusNode } from '../focus/focus_node.ts';
import { TvFocusFrame } from '../focus/frames.tsx';
import { TvFocusable } from '../focus/tv_focusable.tsx';
import { TvNetworkImage } from '../images/tv_network_image.tsx';
import { TvTitlePicture } from '../images/tv_title_picture.tsx';
import { tvScaled } from '../layout/tv_scale.ts';
import { AppIcon, type Glyph } from '../theme/app_icon.tsx';
import { personInitials } from './title_art.ts';
import { TvCardCaption } from './tv_card_caption.tsx';
import styles from './tv_detail.module.css';

/** All lengths here follow the television's scale factor. */

type Address = string | null | undefined;
/**
 * The components below pass these on to `TvFocusable` unchanged, so a new field here reaches it
 * without further work.
 */
export interface TvTileProps {
  focusNode?: FocusNode | undefined;
  autofocus?: boolean | undefined;
  onActivate: () => void;
}

/**
 * `iconColour` applies only without the focus; a focused button passes no colour and leaves the
 * choice to `AppIcon`.
 */
export const TvRoundIconButton = ({
  icon,
  label,
  iconColour,
  ...focusable
}: TvTileProps & { icon: Glyph; label: string; iconColour?: string | undefined }) => (
  <TvFocusable variant="button" label={label} {...focusable}>
    {(focused) => (
      <span className={styles.iconButton} data-focused={focused || undefined}>
        <AppIcon glyph={icon} size={tvScaled(22)} colour={focused ? undefined : iconColour} />
      </span>
    )}
  </TvFocusable>
);

/** The initials show until the photo has loaded, and when there is none. */
export const TvPersonAvatar = ({
  name,
  photoUrl,
  size,
}: {
  /**
   * The whole avatar is hidden from screen readers, so the name has to stand elsewhere too, as it
   * does in the caption of `TvPersonTile`.
   */
  name: string;
  /**
   * An empty string counts as no photo. The placeholder has to stay transparent, or it would cover
   * the initials during loading.
   */
  photoUrl: Address;
  /**
   * The diameter. The initials grow with it: a size of 100 gives them a font size of 28.3 and the
   * photo a corner radius of 50, which makes it round.
   */
  size: number;
}) => (
  <span
    className={styles.avatar}
    aria-hidden
    style={{ width: tvScaled(size), height: tvScaled(size), fontSize: tvScaled(0.283 * size) }}
  >
    <b>{personInitials(name)}</b>
    {photoUrl && (
      <TvNetworkImage
        address={photoUrl}
        width={size}
        height={size}
        cornerRadius={size / 2}
        placeholderColour="transparent"
      />
    )}
  </span>
);

export const TvPersonTile = ({
  name,
  photoUrl,
  part,
  avatarSize,
  width,
  ...focusable
}: TvTileProps & {
  name: string;
  photoUrl: Address;
  /** The character or the job. */
  part?: string | null | undefined;
  avatarSize: number;
  /**
   * Holds the caption as well, while `avatarSize` sets the circle alone.
   */
  width: number;
}) => (
  <TvFocusable {...focusable}>
    <div className={styles.person} style={{ width: tvScaled(width) }}>
      <TvFocusFrame isRound isPicture>
        <TvPersonAvatar name={name} photoUrl={photoUrl} size={avatarSize} />
      </TvFocusFrame>
      <TvCardCaption isCentred name={name} detail={part} />
    </div>
  </TvFocusable>
);

/**
 * `label` is not taken out of the props, so it arrives inside `focusable`. That is spread after
 * `label={title}`, so a given label wins; in the opposite order the title would replace it.
 */
export const TvPosterTile = ({
  look,
  title,
  width,
  height,
  subtitle,
  dimmed,
  badge,
  ...focusable
}: TvTileProps & {
  /**
   * Decides the picture, whereas `title` is the text of the caption and the default label.
   */
  look: TitleLook;
  title: string;
  /** What a screen reader says, if that is not the title. */
  label?: string;
  width: number;
  /**
   * Of the picture alone; the caption adds its own height below.
   */
  height: number;
  subtitle?: string | null | undefined;
  /** For a title that the active playlist does not have. */
  dimmed?: boolean | undefined;
  /** Shown in a corner of the poster. */
  badge?: ReactNode;
}) => (
  <TvFocusable label={title} {...focusable}>
    <div style={{ width: tvScaled(width) }}>
      <TvFocusFrame isPicture>
        <TvTitlePicture title={look} frame="upright" width={width} height={height} isDimmed={dimmed} />
        {badge && <span className={styles.badge}>{badge}</span>}
      </TvFocusFrame>
      <TvCardCaption name={title} detail={subtitle} isDimmed={dimmed} />
    </div>
  </TvFocusable>
);
