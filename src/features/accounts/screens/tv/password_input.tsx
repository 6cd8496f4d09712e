import { type ComponentProps, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { TvFocusButton } from '#kit/focus/faces.tsx';
import { LabeledTextInput } from '#kit/input/labeled_text_input.tsx';

/** Typed on a television, a password is often better seen. */
export function PasswordInput({
  isShown,
  onShownChange,
  ...input
}: Omit<ComponentProps<typeof LabeledTextInput>, 'leadingIcon' | 'obscured' | 'trailing'> & {
  /** Follows the button of another field, and has none of its own. */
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
