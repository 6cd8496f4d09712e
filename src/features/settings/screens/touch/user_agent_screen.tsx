import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { USER_AGENT_PRESETS, usePreferences } from '#features/preferences';
import { ActionButton } from '#kit/controls/action_button.tsx';
import { FormTextField } from '#kit/input/form_text_field.tsx';
import { lightHaptic } from '#kit/motion/haptics.ts';
import { foldToAscii } from '#text/title_keys.ts';
import { ChoiceCard } from './choice_card.tsx';
import page from './page.module.css';

export function UserAgentScreen() {
  const { t } = useTranslation();
  const { playerUserAgent } = usePreferences();
  const [selectedId, setSelectedId] = useState(() => playerUserAgent.loadUserAgentPresetId());
  const [custom, setCustom] = useState(() => playerUserAgent.loadCustomUserAgent());
  const [typed, setTyped] = useState(custom);

  const select = (id: string) => {
    setSelectedId(id);
    void playerUserAgent.saveUserAgentPreset(id).catch(ignoreExpectedFailure);
  };
  const saveCustom = () => {
    const value = foldToAscii(typed) ?? '';
    setTyped(value);
    if (!value) return;
    setCustom(value);
    lightHaptic();
    void playerUserAgent.saveCustomUserAgent(value).catch(ignoreExpectedFailure);
  };
  return (
    <div className={page.page} role="radiogroup">
      <p className={page.help}>{t('settings.userAgentDesc')}</p>
      {USER_AGENT_PRESETS.map(({ id, label, userAgent }) => (
        <ChoiceCard
          key={id}
          icon={id === 'custom' ? 'edit' : 'userAgent'}
          accent="#7b73ff"
          title={id === 'custom' ? t('settings.userAgentCustom') : label}
          detail={id === 'custom' ? custom : userAgent}
          isDetailCode
          isSelected={id === selectedId}
          onSelect={() => select(id)}
        />
      ))}
      {selectedId === 'custom' && (
        <form
          className={page.fieldRow}
          onSubmit={(event) => {
            event.preventDefault();
            saveCustom();
          }}
        >
          <FormTextField
            type="login"
            value={typed}
            onChange={setTyped}
            hint={t('settings.userAgentHint')}
            action="done"
          />
          <ActionButton variant="primary" label={t('common.save')} onPress={saveCustom} />
        </form>
      )}
    </div>
  );
}
