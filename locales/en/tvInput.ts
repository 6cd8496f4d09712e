const tvInput = {
  title: 'Type on your phone',
  body: 'Scan the code and paste what your provider sent you.',
  waiting: 'Waiting for your phone…',
  titleHere: 'Type in a browser',
  bodyHere: 'Open this page in a browser on this device and paste what your provider sent you.',
  waitingHere: 'Waiting for the browser…',
  open: 'Open the page',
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
