/*
 * Maps a title to a small live demo for each focus component. Most demos hold their own state in
 * hooks, so a press, a hold or a focus change becomes visible in the demo itself, as a log line, a
 * label or a selected tab, while callbacks with nothing to show are empty. Chain and LoadingPage
 * also reach outside themselves, to a menu dialog and to the screen's navigator. The map at the
 * end is the only export, so a new demo appears once it has an entry there.
 */
import { useState } from 'react';
import type { Examples } from '../gallery/examples.ts';
import { FocusRingBox, SectionFocusRing } from '../gallery/focus_rings.tsx';
import { GuideChoiceButton, TvMenuAction } from '../gallery/guide_choices.tsx';
import { FocusOrder, OrderedFocusGroup } from '../gallery/ordered_focus_group.tsx';
import { TvRailReplica } from '../gallery/tv_rail_replica.tsx';
import { useRoute } from '../navigation/route_context.ts';
import { cardRoute } from '../overlays/dialog_frame.tsx';
import { useScreen } from '../screen_context.ts';
import { showTvMenuDialog } from '../tv_dialogs/tv_dialogs.tsx';
import { CategoryTabBar } from './category_tab_bar.tsx';
import styles from './examples.module.css';
import { FocusStateSurface, TvFocusButton } from './faces.tsx';
import { FocusArea } from './focus_area.tsx';
import type { ShapeVariant } from './focus_presets.ts';
import {
  TvButton,
  TvLandscapeCard,
  TvLogoBadge,
  TvProgressBar,
  TvSectionTile,
  TvTag,
} from './tv_controls.tsx';
import { TvFocusCard } from './tv_focus_card.tsx';
import { TvFocusList, TvFocusScope } from './tv_focus_list.tsx';
import { TvFocusable } from './tv_focusable.tsx';
import { TvKeyHintBar } from './tv_key_hints.tsx';
import { TvNavRail } from './tv_nav_rail.tsx';
import { useVirtualListFocus } from './virtual_list_focus.ts';

const COLOURS = ['#3b2f8f', '#7a2f6b', '#1c6e8c', '#0f7a55', '#b25e09', '#8a1c1c', '#2b3a67', '#5a4fcf'];
/**
 * The remainder keeps every index from 0 up inside the palette, and the step of three makes the
 * two ends differ. Index 6 runs from #2b3a67 to the colour at 9 % 8 = 1, #7a2f6b.
 */
const colours = (index: number) => ({
  '--from': COLOURS[index % COLOURS.length],
  '--to': COLOURS[(index + 3) % COLOURS.length],
});

/**
 * A name is both the key of its row and the start of its cards' names. It has to be unique,
 * because all rows share one list of removed cards. The const assertion keeps each shape a literal
 * type instead of a plain string.
 */
const ROWS = [
  { name: 'Film', count: 14, shape: 'poster', className: styles.poster },
  { name: 'Channel', count: 9, shape: 'landscape', className: styles.landscape },
  { name: 'Person', count: 12, shape: 'circular', className: styles.circle },
] as const;

/** OK opens a dialog, and holding OK removes the card. */
function Chain() {
  const screen = useScreen();
  // Holds card names rather than positions, so an entry still means the same card after others
  // have gone.
  const [removed, setRemoved] = useState<readonly string[]>([]);
  const [log, setLog] = useState<readonly string[]>([]);
  // Keeps the last three entries and adds one, so at most four are shown: a, b, c, d becomes b, c,
  // d, e. The update works on the current state because `open` logs again after its dialog, when
  // the `log` it was rendered with may be outdated.
  const addToLog = (what: string) => setLog((before) => [...before.slice(-3), what]);
  const open = async (name: string) => {
    addToLog(`opened ${name}`);
    const chosen = await showTvMenuDialog(screen, {
      title: name,
      subtitle: 'What would you like to do?',
      options: [
        { title: 'Watch', subtitle: '1 h 52 min' },
        { title: 'Add to favourites' },
        { title: 'Remove from history', isDestructive: true },
      ],
    });
    // Only undefined counts as closed. A falsy answer such as 0 would still be logged as a choice.
    addToLog(chosen === undefined ? 'closed' : `chose ${chosen}`);
  };
  return (
    <TvFocusScope>
      <div className={styles.rows}>
        {ROWS.map(({ name, count, shape, className }) => {
          // Cards are numbered before the filter, so a removal changes neither the name, the key
          // nor the colours of the others. Without "Film 2", the row goes from "Film 1" with i = 0
          // to "Film 3" with i = 2, and React unmounts just the one card.
          const cards = Array.from({ length: count }, (_, i) => ({ name: `${name} ${i + 1}`, i })).filter(
            (card) => !removed.includes(card.name),
          );
          return (
            <TvFocusList key={name} className={styles.row}>
              {cards.map((card) => (
                <TvFocusCard
                  key={card.name}
                  shape={shape}
                  cornerRadius={shape === 'circular' ? 999 : 16}
                  onSelect={() => void open(card.name)}
                  onLongPress={() => {
                    addToLog(`removed ${card.name}`);
                    // This unmounts the card that was held. If it had the focus, a running
                    // `FocusKeeper` around it looks for the nearest neighbour from the place it
                    // remembered.
                    setRemoved([...removed, card.name]);
                  }}
                >
                  <div className={className} style={colours(card.i)}>
                    {card.name}
                  </div>
                </TvFocusCard>
              ))}
            </TvFocusList>
          );
        })}
      </div>
      <output className={styles.output}>{log.join(' · ')}</output>
    </TvFocusScope>
  );
}

const SHAPES: readonly ShapeVariant[] = ['poster', 'landscape', 'circular', 'list', 'button', 'bare'];
/**
 * The cards share one content style, so that apart from colour and text they differ just by the
 * `shape` they are given.
 */
const Shapes = () => (
  <div className={styles.line}>
    {SHAPES.map((shape, index) => (
      <TvFocusCard key={shape} shape={shape}>
        <div className={styles.landscape} style={colours(index)}>
          {shape}
        </div>
      </TvFocusCard>
    ))}
  </div>
);

function Focusables() {
  // One text for all variants, so the latest event replaces the one before. The first three draw
  // their own focus from the `focused` argument, and leave `data-focused` off otherwise, since
  // React would write a false value as the text "false". The card variant gets plain children
  // instead of a function.
  const [done, setDone] = useState('');
  return (
    <div className={styles.line}>
      {(['plain', 'row', 'button'] as const).map((variant) => (
        <TvFocusable
          key={variant}
          variant={variant}
          onActivate={() => setDone(`pressed ${variant}`)}
          onLongPress={() => setDone(`held ${variant}`)}
          onPlay={() => setDone(`played ${variant}`)}
        >
          {(focused) => (
            <div className={styles.tile} data-focused={focused || undefined}>
              {variant}
            </div>
          )}
        </TvFocusable>
      ))}
      <TvFocusable variant="card" onActivate={() => setDone('pressed card')}>
        <div className={styles.landscape} style={colours(5)}>
          card
        </div>
      </TvFocusable>
      <output className={styles.output}>{done}</output>
    </div>
  );
}

/**
 * In the first three surfaces the spread state comes after `focused={false}`, so the entry that
 * sets `focused` overrides it. In the other order all three would look unfocused. The name is
 * taken out first, as it serves as key and text.
 */
const Faces = () => (
  <div className={styles.line}>
    {[{ name: 'at rest' }, { name: 'selected', selected: true }, { name: 'focused', focused: true }].map(
      ({ name, ...state }) => (
        <FocusStateSurface key={name} focused={false} {...state} cornerRadius={12} padding="12px 20px">
          {name}
        </FocusStateSurface>
      ),
    )}
    <FocusRingBox focused cornerRadius={16}>
      <div className={styles.landscape} style={colours(2)}>
        FocusRingBox
      </div>
    </FocusRingBox>
    <div style={{ position: 'relative', margin: 12 }}>
      SectionFocusRing
      <SectionFocusRing />
    </div>
    <TvFocusButton glyph="back" label="Back" />
    <TvFocusButton glyph="close" label="Close" />
  </div>
);

const Actions = () => (
  <div style={{ display: 'grid', gap: 8, width: 'min(420px, 100%)' }}>
    <TvMenuAction label="Add to favourites" icon="favouriteOff" iconColour="#ff6b9d" onTap={() => {}} />
    <TvMenuAction label="FHD — Backup 1" icon="qualityFhd" onTap={() => {}} />
    <GuideChoiceButton label="Watch the replay" icon="restart" onTap={() => {}} />
  </div>
);

const Controls = () => {
  // The selected section follows the focus, not a press: a tile reports `onFocus` and its index
  // becomes the selection.
  const [section, setSection] = useState(0);
  return (
    <>
      <div className={styles.line}>
        <TvButton label="Watch now" icon="play" primary onPressed={() => {}} />
        <TvButton label="Trailer" icon="trailer" onPressed={() => {}} />
        <TvButton label="Not available" />
        <TvTag text="LIVE" textColour="#fff" background="var(--live-colour)" dot fontSize={14} />
        <div style={{ width: 220 }}>
          <TvProgressBar value={0.4} height={5} fill="var(--accent-colour)" track="#ffffff2e" />
        </div>
      </div>
      <div className={styles.line} style={{ marginTop: 24, alignItems: 'start' }}>
        <div style={{ width: 240 }}>
          {['Playlists', 'Account', 'Playback'].map((label, index) => (
            <TvSectionTile
              key={label}
              label={label}
              selected={index === section}
              onFocus={() => setSection(index)}
            />
          ))}
        </div>
        {['Arena One', 'Kino'].map((title, index) => (
          <TvLandscapeCard key={title} title={title} width={240} height={135}>
            {index ? title : <TvLogoBadge name={title} size={96} />}
          </TvLandscapeCard>
        ))}
      </div>
    </>
  );
};

/**
 * The buttons stand in the order 3, 1, 2, so moving by `order` can be told apart from moving by
 * position in the document.
 */
const Ordered = () => (
  <OrderedFocusGroup>
    <div className={styles.line}>
      {[3, 1, 2].map((order) => (
        <FocusOrder key={order} order={order}>
          <TvButton label={`Number ${order}`} onPressed={() => {}} />
        </FocusOrder>
      ))}
    </div>
  </OrderedFocusGroup>
);

/**
 * Two sets of focus nodes link the rail and the page. `onMoveIntoPage` focuses node 0 of `page`,
 * which is the button, and Left in the page focuses the rail's node for the current tab.
 */
function Rail() {
  const focus = useVirtualListFocus();
  const [tab, setTab] = useState(0);
  const [isActive, setIsActive] = useState(false);
  const page = useVirtualListFocus();
  return (
    <div className={styles.shell}>
      <TvNavRail
        focus={focus}
        selectedIndex={tab}
        isActive={isActive}
        hiddenIndices={new Set()}
        onSelect={setTab}
        onMoveIntoPage={() => page.nodeAt(0).requestFocus()}
        onFocusChange={setIsActive}
      />
      <FocusArea
        className={styles.rows}
        onKey={({ key }) => {
          // Left arrives here only after the area found no element and no column in that
          // direction. Returning true consumes the key, while false lets other keys bubble on.
          if (key !== 'ArrowLeft') return false;
          focus.nodeAt(tab).requestFocus();
          return true;
        }}
      >
        <TvButton label={`Tab ${tab}`} focusNode={page.nodeAt(0)} onPressed={() => {}} />
      </FocusArea>
    </div>
  );
}

const HINTS = [
  { keyLabel: 'OK', actionText: 'Watch' },
  { keyLabel: 'Hold OK', actionText: 'More' },
  { keyLabel: '◀', actionText: 'Sections' },
];
function Hints() {
  // Pressing the button cycles the number of hints through 3, 1, 2 and 3 again: 3 % 3 + 1 = 1,
  // then 1 % 3 + 1 = 2. It never reaches 0, so the bar always has a hint.
  const [count, setCount] = useState(3);
  return (
    <div className={styles.line}>
      <TvButton label="Change" onPressed={() => setCount((count % 3) + 1)} />
      <TvKeyHintBar hints={HINTS.slice(0, count)} />
    </div>
  );
}

/** Nothing is focusable for two seconds. The focus then moves to the new content. */
function Loading() {
  const [isLoading, setIsLoading] = useState(false);
  // The button is replaced by text as soon as loading starts, so it cannot be pressed again
  // meanwhile. Afterwards a new button is mounted, which does not inherit the focus of the old
  // one.
  const load = () => {
    setIsLoading(true);
    setTimeout(() => setIsLoading(false), 2000);
  };
  return isLoading ? 'Loading …' : <TvButton label="Load again" onPressed={load} />;
}

function LoadingPage() {
  const { navigator } = useScreen();
  return (
    <TvButton
      label="Open a dialog that loads"
      onPressed={() => void navigator.push(<LoadingDialog />, cardRoute)}
    />
  );
}
/**
 * Close stays in place while `Loading` shows its text, so here the focus has somewhere to go
 * during the wait. The dialog takes `close` from its route and therefore has to be rendered inside
 * one.
 */
function LoadingDialog() {
  const { close } = useRoute();
  return (
    <>
      <Loading />
      <TvButton label="Close" onPressed={() => close()} />
    </>
  );
}

function CategoryTabs() {
  // The bar shows the selection it is given, so a choice has to come back through `setChosen`. The
  // first value has to be the id of one of the tabs for that tab to start selected.
  const [chosen, setChosen] = useState<string | null>('favourites');
  return (
    <CategoryTabBar
      tabs={[
        { id: 'favourites', label: 'Favourites', icon: 'favouriteOn', pinned: true },
        { id: 'drama', label: 'Drama', badge: '1.2k' },
        { id: 'comedy', label: 'Comedy', badge: '340' },
      ]}
      selectedId={chosen}
      onSelect={setChosen}
    />
  );
}

/**
 * `satisfies` checks the entries against `Examples` without widening the type of the map to it.
 */
export default {
  TvFocusList: Chain,
  CategoryTabBar: CategoryTabs,
  TvFocusCard: Shapes,
  TvFocusable: Focusables,
  FocusStateSurface: Faces,
  'TvMenuAction and GuideChoiceButton': Actions,
  'Television controls': Controls,
  OrderedFocusGroup: Ordered,
  TvKeyHintBar: Hints,
  TvNavRail: Rail,
  TvRailReplica: () => <TvRailReplica selectedIndex={5} />,
  'While a page loads': Loading,
  'While a dialog loads': LoadingPage,
} satisfies Examples;
