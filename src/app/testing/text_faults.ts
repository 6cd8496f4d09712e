import { LANGUAGES, type Language } from '#core/services/app_language.ts';
import type { Texts } from '../texts.ts';

/**
 * Lists the keys, plural forms and arguments that a language lacks or adds, compared with English, and the texts that
 * nothing in `code` shows: their screen may have lost them.
 */
export function textFaults(texts: Record<Language, Texts>, code: string): string[] {
  const english = messagesOf(texts.en);
  const isUsed = keysIn(code);
  const unused = [...english.keys()].filter((key) => !isUsed(key)).map((key) => `${key} is shown nowhere`);
  const faults = LANGUAGES.flatMap((language) => {
    const messages = messagesOf(texts[language]);
    const faults: string[] = [];
    for (const [key, { isPlural, argumentNames }] of english) {
      const message = messages.get(key);
      const wanted = isPlural ? pluralForms(language) : [''];
      const missing = wanted.filter((form) => !message?.forms.has(form));
      if (missing.length) faults.push(`${missing.map((form) => key + form).join(', ')} is missing`);
      else if (message && `${message.argumentNames}` !== `${argumentNames}`)
        faults.push(`${key} has the arguments (${message.argumentNames}), English has (${argumentNames})`);
    }
    for (const key of messages.keys()) if (!english.has(key)) faults.push(`${key} is unknown in English`);
    return faults.map((fault) => `${language}: ${fault}`);
  });
  return [...faults, ...unused];
}

/** Every key that fits a template counts, as all steps do for `coldStart.${step}`. */
function keysIn(code: string) {
  const whole = new Set([...code.matchAll(/'([\w.]+)'/g)].map(([, key]) => key!));
  const templates = [...code.matchAll(/`((?:[\w.]|\$\{[^{}`]*\})*\$\{[^{}`]*\}[\w.]*)`/g)]
    .map(([, template]) => template!.split(/\$\{[^}]*\}/))
    // Anything would fit a template with hardly a letter of its own.
    .filter((parts) => parts.join('').length > 2 && (parts[0]!.includes('.') || !parts[0]))
    .map((parts) => new RegExp(`^${parts.map((part) => part.replaceAll('.', '\\.')).join('.+')}$`));
  return (key: string) => whole.has(key) || templates.some((template) => template.test(key));
}

interface Message {
  /** '' for a text with one form. */
  forms: Set<string>;
  isPlural: boolean;
  argumentNames: string[];
}

function messagesOf(texts: Texts) {
  const flat = flatten(texts);
  const messages = new Map<string, Message>();
  for (const [whole, text] of flat) {
    const form = /_(zero|one|two|few|many|other)$/.exec(whole)?.[0] ?? '';
    const key = whole.slice(0, whole.length - form.length);
    const isPlural = flat.has(`${key}_other`);
    const name = isPlural ? key : whole;
    const message = messages.get(name) ?? { forms: new Set(), isPlural, argumentNames: [] };
    if (text.trim()) message.forms.add(isPlural ? form : '');
    const names = [...text.matchAll(/{{\s*(\w+)/g)].map(([, argument]) => argument!);
    // "One film" need not say its number.
    const added = names.filter((argument) => !(isPlural && argument === 'count'));
    message.argumentNames = [...new Set([...message.argumentNames, ...added])].sort();
    messages.set(name, message);
  }
  return messages;
}

function flatten(texts: Texts, start = ''): Map<string, string> {
  return new Map(
    Object.entries(texts).flatMap(([key, text]) =>
      typeof text === 'string' ? [[start + key, text] as const] : [...flatten(text, `${start}${key}.`)],
    ),
  );
}

/** The plural forms for everyday numbers; the form for whole millions is added when texts are loaded. */
function pluralForms(language: Language) {
  const rules = new Intl.PluralRules(language);
  return [...new Set(Array.from({ length: 201 }, (_, count) => `_${rules.select(count)}`))];
}
