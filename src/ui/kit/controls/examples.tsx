import { useState } from 'react';
import { MINUTE_MS } from '#core/days.ts';
import type { Examples } from '../gallery/examples.ts';
import { StatusDot } from '../gallery/status_dot.tsx';
import { Spinner } from '../motion/spinner.tsx';
import { ActionButton } from './action_button.tsx';
import { ChoiceRow, OptionRow, SegmentedControl, SwitchRow, ValueSlider } from './choices.tsx';
import { IconButton } from './icon_button.tsx';
import { ProgressBar } from './progress_bar.tsx';
import { QualityTag } from './quality_tag.tsx';
import { RowGroup } from './rows.tsx';
import {
  MeasurementAgeBadge,
  SeeAllButton,
  StepDotsIndicator,
  StepProgressHeader,
  TagChipWrap,
  TintedChip,
} from './small_controls.tsx';

const line = { display: 'flex', flexWrap: 'wrap', gap: 14, alignItems: 'center' } as const;
const column = { display: 'grid', gap: 12, maxWidth: 620 } as const;
const ago = (minutes: number) => new Date(Date.now() - minutes * MINUTE_MS);

function Buttons() {
  const [count, setCount] = useState(0);
  const press = () => setCount(count + 1);
  return (
    <div style={line}>
      <ActionButton label={`Pressed ${count}`} icon="play" variant="primary" onPress={press} />
      <ActionButton label="Secondary" onPress={press} />
      <ActionButton label="Delete" icon="delete" variant="destructive" onPress={press} />
      <ActionButton label="Only text" variant="text" onPress={press} />
      <ActionButton label="Saving" busy variant="primary" onPress={press} />
      <ActionButton label="Not now" />
      <Spinner label="Loading" />
      <IconButton glyph="search" label="Search" onPress={press} />
      <IconButton glyph="favouriteOn" label="Favourite" filled active={count % 2 === 0} onPress={press} />
    </div>
  );
}

function Rows() {
  const [isOn, setIsOn] = useState(true);
  const [quality, setQuality] = useState('Automatic');
  return (
    <div style={column}>
      <SwitchRow
        label="Play the next episode"
        detail="Begins ten seconds after the end"
        icon="next"
        value={isOn}
        onChange={setIsOn}
      />
      <SwitchRow label="Cannot be changed now" value={false} onChange={undefined} />
      <OptionRow label="Language" icon="language" value="English" chevron onPress={() => {}} />
      <RowGroup title="Quality" note="Of channels" isChoice>
        {['Automatic', 'Manual'].map((name) => (
          <ChoiceRow
            key={name}
            icon="quality"
            label={name}
            chosen={name === quality}
            onChoose={() => setQuality(name)}
          />
        ))}
      </RowGroup>
    </div>
  );
}

function Segments() {
  const [size, setSize] = useState('medium');
  return (
    <div style={column}>
      <SegmentedControl
        label="Size of subtitles"
        value={size}
        onChange={setSize}
        options={[
          { value: 'small', label: 'Small' },
          { value: 'medium', label: 'Medium' },
          { value: 'large', label: 'Large' },
        ]}
      />
    </div>
  );
}

function Slider() {
  const [value, setValue] = useState(0.5);
  return (
    <div style={column}>
      <ValueSlider label="Intensity" value={value} onChange={setValue} />
      <ProgressBar label="Intensity" value={value} />
    </div>
  );
}

const Badges = () => (
  <div style={{ ...column, gap: 16 }}>
    <div style={line}>
      <SeeAllButton label="See all" onTap={() => {}} />
      {(['online', 'offline', 'degraded', 'pending', 'unknown'] as const).map((status) => (
        <span key={status}>
          <StatusDot status={status} /> {status}
        </span>
      ))}
    </div>
    <div style={line}>
      <MeasurementAgeBadge fresh />
      {[null, ago(0), ago(1), ago(59), ago(23 * 60), ago(3 * 24 * 60)].map((time, index) => (
        <MeasurementAgeBadge key={index} fresh={false} measuredAt={time} />
      ))}
    </div>
    <div style={line}>
      {['4K', 'FHD', 'HD', '3D', 'SD'].map((quality) => (
        <QualityTag key={quality} label={quality} />
      ))}
    </div>
    <TagChipWrap tags={['Drama', ' ', 'Thriller', 'Science fiction', 'Crime']} maximum={3} />
    <TintedChip>Three of your favourite actors play in this film.</TintedChip>
  </div>
);

function Steps() {
  const [step, setStep] = useState(1);
  const labels = ['Welcome', 'Playlist', 'Teams', 'Films', 'Ready'];
  return (
    <div style={column}>
      <StepProgressHeader index={step} labels={labels} />
      <StepDotsIndicator current={step} total={labels.length} />
      <ActionButton label="Next step" onPress={() => setStep((step + 1) % labels.length)} />
    </div>
  );
}

export default {
  ActionButton: Buttons,
  'SwitchRow and OptionRow': Rows,
  SegmentedControl: Segments,
  'ValueSlider and ProgressBar': Slider,
  'Small controls': Badges,
  'StepProgressHeader and StepDotsIndicator': Steps,
} satisfies Examples;
