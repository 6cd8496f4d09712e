/*
 * Draws a round icon button that can take the TV focus.
 */
import { FocusStateSurface } from '#kit/focus/faces.tsx';
import { TvFocusCard, type TvFocusCardProps } from '#kit/focus/tv_focus_card.tsx';
import { tvScaled } from '#kit/layout/tv_scale.ts';
import { AppIcon, type Glyph } from '#kit/theme/app_icon.tsx';

interface TvRoundButtonProps
  extends Pick<TvFocusCardProps, 'onSelect' | 'isRepeatable' | 'autofocus' | 'focusNode'> {
  glyph: Glyph;
  label: string;
  diameter?: number;
}

/**
 * Half the diameter as the corner radius makes the circle, and the icon gets the same size: 42
 * gives 21 for both. The label travels with the remaining props to the focus card, as the button
 * shows no text.
 */
export const TvRoundButton = ({ glyph, diameter = 52, ...card }: TvRoundButtonProps) => (
  <TvFocusCard shape="button" cornerRadius={diameter / 2} {...card}>
    {(focused) => (
      <FocusStateSurface
        focused={focused}
        cornerRadius={diameter / 2}
        fill="#14141ca6"
        width={tvScaled(diameter)}
        height={tvScaled(diameter)}
        alignment="center"
      >
        <AppIcon glyph={glyph} size={tvScaled(diameter / 2)} />
      </FocusStateSurface>
    )}
  </TvFocusCard>
);
