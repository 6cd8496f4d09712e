/*
 * Offers the three live quality modes as a single choice. Nothing is held locally: a tap saves the
 * mode through liveQuality, and the mark follows what useQualityMode reports.
 */
import { useTranslation } from 'react-i18next';
import { ChoiceRow } from '#kit/controls/choices.tsx';
import { RowGroup, RowPage } from '#kit/controls/rows.tsx';
import { useSettings } from '../../settings_services.ts';
import { QUALITY_MODE_TITLES, useQualityMode } from '../row_values.ts';
import { useFeatureUsed } from '../use_feature_used.ts';

/**
 * Listed in display order. Titles come from the shared QUALITY_MODE_TITLES, and the description
 * key is the title key with Desc added, so a new mode needs both texts.
 */
const CARDS = [
  { mode: 'auto', icon: 'sparkle', accent: '#3b82f6' },
  { mode: 'ask', icon: 'unknown', accent: '#f59e0b' },
  { mode: 'manual', icon: 'quality', accent: '#8b5cf6' },
] as const;

export function StreamQualityScreen() {
  const { t } = useTranslation();
  const { liveQuality } = useSettings();
  const selected = useQualityMode();
  useFeatureUsed('liveQuality');
  return (
    <RowPage>
      <RowGroup isChoice>
        {CARDS.map(({ mode, icon, accent }) => (
          <ChoiceRow
            key={mode}
            icon={icon}
            iconColour={accent}
            label={t(QUALITY_MODE_TITLES[mode])}
            detail={t(`${QUALITY_MODE_TITLES[mode]}Desc`)}
            chosen={mode === selected}
            onChoose={() => liveQuality.saveLiveQualityMode(mode)}
          />
        ))}
      </RowGroup>
    </RowPage>
  );
}
