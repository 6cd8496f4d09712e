/*
 * Builds working samples of the input components for the gallery, under the names of the
 * components they show. Each sample with fields keeps what is typed in its own state, and the
 * button handlers do nothing, so everything can be tried without effect.
 */
import { useState } from 'react';
import { useFocusNode } from '../focus/focus_node.ts';
import type { Examples } from '../gallery/examples.ts';
import { FormPasswordField, FormTextField } from './form_text_field.tsx';
import { LabeledPasswordInput } from './labeled_password_input.tsx';
import { LabeledTextInput } from './labeled_text_input.tsx';
import { TvPrimaryButton, TvSecondaryButton } from './tv_form_buttons.tsx';
import { TvTextInput } from './tv_text_input.tsx';

/**
 * Both fields share one text, so typing in one shows in the other. `found` changes only on submit,
 * which keeps the label of the button from following each keystroke. Leaving either field moves
 * the focus to that button through `below`.
 */
function Search() {
  const [text, setText] = useState('');
  const [found, setFound] = useState('');
  const below = useFocusNode();
  return (
    <div style={{ display: 'grid', gap: 20, maxWidth: 760, gridTemplateColumns: 'minmax(0, 1fr)' }}>
      {(['search', 'mic'] as const).map((mode) => (
        <TvTextInput
          key={mode}
          value={text}
          onChange={setText}
          onSubmit={setFound}
          onLeave={() => below.requestFocus()}
          hint="Search films, series and channels"
          height={64}
          fontSize={20}
          mode={mode}
          highlighted={mode === 'mic'}
        />
      ))}
      <TvSecondaryButton label={found ? `Results for ${found}` : 'Results'} focusNode={below} />
    </div>
  );
}

/**
 * Continue has a handler only once a name is entered, so the button can be seen in both states.
 */
function Form() {
  const [values, setValues] = useState({ name: '', address: '', user: '', password: '', port: '' });
  // The value and handler of one field, to be spread into it. The type of `key` allows only names
  // that are in the state.
  const field = (key: keyof typeof values) => ({
    value: values[key],
    // Starts from the latest state and not from the `values` of this render, so that two changes
    // in a row do not undo each other.
    onChange: (text: string) => setValues((before) => ({ ...before, [key]: text })),
  });
  return (
    <div style={{ display: 'grid', gap: 14, maxWidth: 620 }}>
      <LabeledTextInput {...field('name')} label="Name" leadingIcon="edit" keyboardAction="next" />
      <LabeledTextInput
        {...field('address')}
        label="Address of the server"
        leadingIcon="server"
        keyboardType="address"
        keyboardAction="next"
      />
      <LabeledTextInput {...field('user')} label="User name" leadingIcon="person" keyboardAction="next" />
      <LabeledPasswordInput {...field('password')} label="Password" keyboardAction="next" />
      <LabeledTextInput
        {...field('port')}
        label="Port"
        leadingIcon="settings"
        keyboardType="number"
        keyboardAction="done"
      />
      <div style={{ display: 'grid', gridTemplateColumns: '1fr 2fr', gap: 16 }}>
        <TvSecondaryButton label="Skip" onPressed={() => {}} />
        <TvPrimaryButton label="Continue" onPressed={values.name ? () => {} : undefined} />
      </div>
    </div>
  );
}

/**
 * The fields need a real `form` around them, as the action key looks there for the next `input` or
 * submits it. 'next' leads from the e-mail to the password, and 'done' submits, where
 * `preventDefault` stops the browser from loading a new page. The last field ignores typing, so
 * that it keeps showing an invalid value.
 */
function PhoneForm() {
  const [email, setEmail] = useState('');
  const [password, setPassword] = useState('');
  return (
    <form style={{ display: 'grid', gap: 14, maxWidth: 420 }} onSubmit={(event) => event.preventDefault()}>
      <FormTextField value={email} onChange={setEmail} hint="E-mail" type="email" action="next" />
      <FormPasswordField value={password} onChange={setPassword} hint="Password" action="done" />
      <FormTextField
        value="no address"
        onChange={() => {}}
        hint="Address"
        type="address"
        action="done"
        invalid
      />
    </form>
  );
}

const Buttons = () => (
  <div style={{ display: 'grid', gap: 16, width: 360 }}>
    <TvPrimaryButton label="Start" onPressed={() => {}} />
    <TvPrimaryButton label="Start" busy />
    <TvPrimaryButton label="Start" />
    <TvSecondaryButton label="Cancel" onPressed={() => {}} />
  </div>
);

/**
 * `satisfies` checks the entries without widening their type. One key may name two components that
 * share a sample.
 */
export default {
  TvTextInput: Search,
  LabeledTextInput: Form,
  'FormTextField and FormPasswordField': PhoneForm,
  'TvPrimaryButton and TvSecondaryButton': Buttons,
} satisfies Examples;
