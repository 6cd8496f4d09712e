/**
 * Supplies the English texts for connecting a television through a phone, for both sides. The
 * television shows the scan steps, the wait for a code and the wait for the phone; the phone asks
 * for the code to be compared and reports the result. The warning in enterCodeScan matters because
 * the code opens the account. The enterKey and toPair texts are two parts of one phrase, "Enter to
 * pair".
 */
const pairing = {
  tagline: 'Your television, the way you like it',
  pairWithPhone: 'Sign in with your phone',
  signInHeader: 'Or with your e-mail address',
  scanStep: 'Scan the code with your phone',
  openAppStep: 'Or open Korvello there: Me, Pair a television',
  enterCodeStep: 'Check the code and tap to connect',
  generatingCode: 'Getting a code…',
  waitingConnection: 'Waiting for your phone',
  connectionError: 'No connection. Please try again.',
  codeAlreadyUsed: 'This code has been used already',
  validateFailed: 'The television could not be paired. Please try again.',
  pairTv: 'Pair a television',
  connectYourTv: 'Sign in on your television',
  enterCodeScan: 'Compare the code with the one on your television. Whoever has it gets into your account.',
  code: 'Code on the television',
  enterCodeRequired: 'Enter the code that your television shows',
  enterKey: 'Enter',
  toPair: 'to pair',
  tvPaired: 'Your television is connected',
  tvConnectedClose: 'It opens your account in a moment.',
  done: 'Done',
} as const;
export default pairing;

declare module 'i18next' {
  interface Texts {
    pairing: typeof pairing;
  }
}
