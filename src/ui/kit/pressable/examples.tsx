/*
 * Supplies the gallery's demos of pressable surfaces, chips, small labels and the focus group of a
 * hero. The interactive ones keep their result in local state and show it, as a count, a selected
 * chip or the name of the last event, so that a press can be seen to arrive. The small views are
 * fixed samples without state.
 */
import { useState } from 'react';
import { FocusStateSurface } from '../focus/faces.tsx';
import type { Examples } from '../gallery/examples.ts';
import { FocusScaleButton } from '../gallery/focus_scale_button.tsx';
import { TagPill } from '../gallery/tag_pill.tsx';
import { TvHeroFocusGroup } from '../gallery/tv_hero_focus_group.tsx';
import { AdaptiveFocusCard } from './adaptive_focus_card.tsx';
import { PressableChip } from './pressable_chip.tsx';
import { PressableSurface } from './pressable_surface.tsx';
import { AgendaDayHeader, DashedOutlineBox, TitleLine } from './small_views.tsx';

/**
 * `as const` keeps 'wrap' a literal type; widened to string, it would not fit the `style`
 * property.
 */
const line = { display: 'flex', flexWrap: 'wrap', gap: 16, alignItems: 'center' } as const;
/**
 * The radius of 16 equals the default `cornerRadius` of AdaptiveFocusCard, so the wrapper and the
 * tile have the same outline.
 */
const tile = {
  display: 'grid',
  width: 160,
  height: 96,
  placeItems: 'center',
  borderRadius: 16,
  background: 'linear-gradient(140deg, #3b2f8f, #1c6e8c)',
} as const;

/**
 * Sets a surface with an action beside one without, to compare how they respond. The adaptive card
 * gets no handler either: it becomes a focus card on a television and a plain wrapper elsewhere.
 */
function Surfaces() {
  const [count, setCount] = useState(0);
  return (
    <div style={line}>
      <PressableSurface shape="landscape" onTap={() => setCount(count + 1)}>
        {() => <div style={tile}>Pressed {count}</div>}
      </PressableSurface>
      <PressableSurface shape="list">{() => <div style={tile}>No action</div>}</PressableSurface>
      <AdaptiveFocusCard shape="landscape">
        <div style={tile}>Adaptive</div>
      </AdaptiveFocusCard>
    </div>
  );
}

/**
 * Has no spaces, so it offers no ordinary place to wrap and shows what a chip does with a name
 * that is too long.
 */
const LONG_NAME = 'The.Lighthouse.of.Winter.2024.1080p.WEB-DL.DDP5.1.H.264.English.for.the.hard.of.hearing';

/**
 * One state holds the selected label, so selecting a chip deselects the one before. The label is
 * key and identity at once, so the labels must differ. Pressing the selected chip again changes
 * nothing.
 */
function Chips() {
  const [selected, setSelected] = useState('All');
  return (
    <div style={line}>
      {['All', 'Films', 'Series', 'Football', LONG_NAME].map((label) => (
        <PressableChip
          key={label}
          label={label}
          icon={label === 'Football' ? 'football' : undefined}
          selected={label === selected}
          onTap={() => setSelected(label)}
        />
      ))}
    </div>
  );
}

/**
 * The pills show one variant each, and the two day headers set a live count against the television
 * layout. The days are plain text and do not follow the calendar.
 */
const SmallViews = () => (
  <div style={{ display: 'grid', gap: 16, justifyItems: 'start' }}>
    <TitleLine title="Where to watch" subtitle="3 channels" />
    <div style={line}>
      <TagPill label="New" variant="filled" />
      <TagPill label="Premiere" variant="outlined" colour="#ffb627" />
      <TagPill label="4K" variant="glass" letterSpacing={0.6} />
    </div>
    <AgendaDayHeader title="Today · Saturday 26" liveCount={2} />
    <AgendaDayHeader title="Tomorrow" tvLayout />
    <DashedOutlineBox colour="#7b73ff">
      <p style={{ padding: '16px 24px' }}>Show suggestions</p>
    </DashedOutlineBox>
  </div>
);

/**
 * The group and its buttons write to the same state, so the output shows only the latest event. If
 * two callbacks run within one event, the later one wins and the earlier is never seen.
 */
function Hero() {
  const [told, setTold] = useState('');
  return (
    <TvHeroFocusGroup
      accentColour="#7b73ff"
      onLeft={() => setTold('left')}
      onSelect={() => setTold('select')}
      onFocusChange={(focused) => setTold(focused ? 'focus in' : 'focus out')}
    >
      <div style={line}>
        {['Watch', 'My list'].map((label) => (
          <FocusScaleButton key={label} onActivate={() => setTold(label)}>
            {(focused) => (
              <FocusStateSurface focused={focused} cornerRadius={10} height={48} padding="0 22px">
                {label}
              </FocusStateSurface>
            )}
          </FocusScaleButton>
        ))}
        <output>{told}</output>
      </div>
    </TvHeroFocusGroup>
  );
}

/**
 * The values are components, not elements. Those with state have to be mounted as components;
 * called as plain functions, they would run their hooks inside the caller.
 */
export default {
  PressableSurface: Surfaces,
  PressableChip: Chips,
  'Titles, labels and outlines': SmallViews,
  'FocusScaleButton and TvHeroFocusGroup': Hero,
} satisfies Examples;
