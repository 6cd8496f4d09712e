import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useSettings } from '../../settings_services.ts';
import { QUALITY_MODE_TITLES } from '../row_values.ts';
import { useFeatureUsed } from '../use_feature_used.ts';
import { ChoiceCard } from './choice_card.tsx';
import page from './page.module.css';

const CARDS = [
  { mode: 'auto', icon: 'sparkle', accent: '#3b82f6' },
  { mode: 'ask', icon: 'unknown', accent: '#f59e0b' },
  { mode: 'manual', icon: 'quality', accent: '#8b5cf6' },
] as const;

export function StreamQualityScreen() {
  const { t } = useTranslation();
  const { liveQuality } = useSettings();
  const [selected, setSelected] = useState(() => liveQuality.loadLiveQualityMode());
  useFeatureUsed('liveQuality');
  return (
    <div className={page.page} role="radiogroup">
      {CARDS.map(({ mode, icon, accent }) => (
        <ChoiceCard
          key={mode}
          icon={icon}
          accent={accent}
          title={t(QUALITY_MODE_TITLES[mode])}
          detail={t(`${QUALITY_MODE_TITLES[mode]}Desc`)}
          isSelected={mode === selected}
          onSelect={() => {
            setSelected(mode);
            liveQuality.saveLiveQualityMode(mode);
          }}
        />
      ))}
    </div>
  );
}
