/**
 * Supplies the English texts for sending feedback, grouped by the place that shows them. The top
 * level serves the general form, while exit, addFailed and tv hold the variants for leaving, for a
 * playlist that could not be added and for the television. The key messageHint exists at the top
 * level and again in exit and addFailed, so a lookup needs the full path. Two texts state facts
 * that other code has to keep: attachmentLimit has the 3 written into it, and addFailed.sheetBody
 * says that link and password are not sent.
 */
const feedback = {
  exit: {
    title: 'Why are you leaving?',
    body: 'Your answer helps us to get better. Nothing is deleted yet.',
    messageHint: 'Anything else? (optional)',
    skip: 'Skip',
    continue: 'Continue',
  },
  reason: {
    playlist_not_working: 'My playlist does not work',
    add_failed: 'I could not add my playlist',
    missing_feature: 'Something is missing',
    bugs_slow: 'Errors, or too slow',
    other_app: 'I use another app',
    no_subscription: 'I have no provider any more',
    other: 'Something else',
    single_link: 'I only have one link',
    credentials_refused: 'My login is refused',
    dont_know: 'I don’t know what to enter',
    works_elsewhere: 'It works in another app',
    playback: 'Playback problem',
    slow: 'The app is slow',
    missing_content: 'Content is missing',
    epg: 'The guide is wrong or empty',
  },
  menuTitle: 'Send feedback',
  menuSubtitle: 'Report a problem or share an idea',
  title: 'Feedback',
  intro: 'Tell us what went wrong, or what you would like to see.',
  fromTv: 'Carry on with the feedback from your TV. Its details are attached.',
  kind: {
    bug: 'Problem',
    idea: 'Idea',
    question: 'Question',
    other: 'Other',
  },
  messageHint: 'Your message',
  messageHintBug: 'What did you do, and what happened?',
  attachments: 'Screenshots',
  addAttachment: 'Add',
  removeAttachment: 'Remove screenshot',
  attachmentLimit: 'Up to 3. Make sure that they show no password.',
  attachmentFailed: 'A picture could not be read.',
  wantsReply: 'I would like a reply',
  replyHint: 'To the e-mail address of your account',
  send: 'Send',
  sending: 'Sending…',
  sent: 'Thank you, your feedback was sent.',
  sentReply: 'Thank you. Your feedback was sent with your request for a reply.',
  rateLimited: 'That was a lot of feedback at once. Please try again later.',
  error: 'Your feedback could not be sent. Please try again.',
  orReachUs: 'Or reach us here',
  email: 'E-mail',
  addFailed: {
    cardTitle: 'Stuck?',
    cardBody: 'Tell us what happens when you add your playlist.',
    tvButton: 'Stuck? Tell us about it',
    sheetTitle: 'What is going wrong?',
    sheetBody: 'Choose what fits. Your link and password are not sent.',
    messageHint: 'Anything else? (optional)',
  },
  tv: {
    sentBody: 'To add a message or a screenshot, scan the code with your phone.',
    phoneError: 'The code could not be created.',
    retry: 'Try again',
  },
} as const;
/**
 * The export makes this a module. Without a top-level import or export, the block below would
 * declare i18next afresh instead of extending its types.
 */
export default feedback;

/**
 * Interfaces of one name merge, so this adds one property to Texts.
 */
declare module 'i18next' {
  interface Texts {
    feedback: typeof feedback;
  }
}
