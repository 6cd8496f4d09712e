const tvInput = {
  title: 'Type on your phone',
  body: 'Scan the code and paste what your provider sent you.',
  waiting: 'Waiting for your phone…',
  received: 'Received',
  error: 'No code could be created.',
  retry: 'Try again',
  incomplete: 'Your phone sent no address. Scan the new code and try again.',
} as const;
export default tvInput;

declare module 'i18next' {
  interface Texts {
    tvInput: typeof tvInput;
  }
}
