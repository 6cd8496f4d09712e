/*
 * Lets the user pick the player's user agent from presets or enter a custom one. Choosing a row
 * saves its preset id at once, while custom text is saved only by the form, which shows when the
 * custom row is selected. Failures of either save go to ignoreExpectedFailure, and the screen
 * keeps showing the new choice.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { USER_AGENT_PRESETS, usePreferences } from '#features/preferences';
import { ActionButton } from '#kit/controls/action_button.tsx';
import { ChoiceRow } from '#kit/controls/choices.tsx';
import { RowGroup, RowPage } from '#kit/controls/rows.tsx';
import { FormTextField } from '#kit/input/form_text_field.tsx';
import { lightHaptic } from '#kit/motion/haptics.ts';
import { foldToAscii } from '#text/title_keys.ts';
import styles from './user_agent_screen.module.css';

export function UserAgentScreen() {
  const { t } = useTranslation();
  const { playerUserAgent } = usePreferences();
  const [selectedId, setSelectedId] = useState(() => playerUserAgent.loadUserAgentPresetId());
  // The last accepted custom text, shown in the custom row. The draft in the field is kept apart
  // in typed, so the row does not change with each keystroke.
  const [custom, setCustom] = useState(() => playerUserAgent.loadCustomUserAgent());
  const [typed, setTyped] = useState(custom);

  const select = (id: string) => {
    setSelectedId(id);
    void playerUserAgent.saveUserAgentPreset(id).catch(ignoreExpectedFailure);
  };
  const saveCustom = () => {
    // The text is folded to ASCII before saving; a missing result counts as empty. Writing it back
    // to the field lets the user see exactly what is stored.
    const value = foldToAscii(typed) ?? '';
    setTyped(value);
    // With nothing left after folding, the field is emptied and the earlier custom value stays in
    // force.
    if (!value) return;
    setCustom(value);
    lightHaptic();
    void playerUserAgent.saveCustomUserAgent(value).catch(ignoreExpectedFailure);
  };
  return (
    <RowPage>
      <p>{t('settings.userAgentDesc')}</p>
      <RowGroup isChoice>
        {USER_AGENT_PRESETS.map(({ id, label, userAgent }) => (
          <ChoiceRow
            key={id}
            icon={id === 'custom' ? 'edit' : 'userAgent'}
            iconColour="#10b981"
            label={id === 'custom' ? t('settings.userAgentCustom') : label}
            detail={
              <bdi dir="ltr" className={styles.code}>
                {id === 'custom' ? custom : userAgent}
              </bdi>
            }
            chosen={id === selectedId}
            onChoose={() => select(id)}
          />
        ))}
      </RowGroup>
      {selectedId === 'custom' && (
        <form
          className={styles.custom}
          onSubmit={(event) => {
            // Without this the browser would submit the form and reload the page.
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
    </RowPage>
  );
}
