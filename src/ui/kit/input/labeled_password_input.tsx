import { type ComponentProps, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { TvFocusButton } from '../focus/faces.tsx';
import { LabeledTextInput } from './labeled_text_input.tsx';

/**
 * A password in a television form, with a button that reveals it, because typing
 * with a remote is error-prone.
 */
export function LabeledPasswordInput({
  isShown,
  onShownChange,
  ...input
}: Omit<ComponentProps<typeof LabeledTextInput>, 'leadingIcon' | 'obscured' | 'trailing'> & {
  /** If set, the field follows another field's reveal button and has none of its own. */
  isShown?: boolean;
  onShownChange?: (isShown: boolean) => void;
}) {
  const { t } = useTranslation();
  const [isOwnShown, setIsOwnShown] = useState(false);
  return (
    <LabeledTextInput
      {...input}
      leadingIcon="lock"
      obscured={!(isShown ?? isOwnShown)}
      trailing={
        isShown === undefined && (
          <TvFocusButton
            glyph={isOwnShown ? 'hiddenCategories' : 'visible'}
            label={t(isOwnShown ? 'auth.hidePassword' : 'auth.showPassword')}
            onSelect={() => {
              setIsOwnShown(!isOwnShown);
              onShownChange?.(!isOwnShown);
            }}
          />
        )
      }
    />
  );
}
