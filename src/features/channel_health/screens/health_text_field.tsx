import type { ReactNode } from 'react';
import { FormTextField } from '#kit/input/form_text_field.tsx';
import { LabeledTextInput } from '#kit/input/labeled_text_input.tsx';
import { useKit } from '#kit/kit_services.ts';

/** On a television it brings a keyboard, which a remote cannot do without. */
export function HealthTextField({
  trailing,
  ...field
}: {
  value: string;
  onChange: (text: string) => void;
  hint: string;
  trailing?: ReactNode;
}) {
  if (!useKit().device.isTvDevice) return <FormTextField {...field} action="done" trailing={trailing} />;
  const { hint, ...input } = field;
  return <LabeledTextInput {...input} label={hint} leadingIcon="search" keyboardAction="search" />;
}
