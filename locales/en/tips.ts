const tips = {
  anyActor: 'Choose an actor to see everything else they appear in.',
  anyAppleTv: 'Korvello runs on phones and televisions: pair them with a code.',
  anyBookmarks: 'Something for later? Save it in “Watch later”.',
  anyDevSolo: 'Korvello is made by one developer. Thank you for being here.',
  anyDiscord: 'Questions or ideas? The community on Discord is happy to help.',
  anyDownloads: 'Going on a trip? Download films and watch them offline.',
  anyFavorites: 'Your favourites teach Korvello what to suggest.',
  anyFeedback: 'Something is not right? Tell us from the settings.',
  anyMood: 'No idea what to watch? Let your mood decide.',
  anyMultiPlaylist: 'You can add several playlists and switch between them at any time.',
  anyNextEp: 'The next episode starts by itself: just lean back.',
  anyProfile: 'Everyone at home can have a profile with their own favourites.',
  anyResume: 'Stopped half-way? Films go on where you left them, on every device.',
  anySkipIntro: 'Know the opening by heart? Skip it with one press.',
  anyStore: 'You like Korvello? A few stars in the store help a lot.',
  anySubtitleSize: 'Subtitles too small? Choose their size.',
  anyXray: 'Who is that? X-Ray shows the cast.',
  atvBack: 'Back closes what is on top. Press it again for the menu, then for the first page.',
  atvGenreBar: 'Press up from the list to choose a genre.',
  atvLongPress: 'Hold OK on a title for more choices.',
  atvRemoteSeek: 'Left and right on the remote move through the film.',
  atvSearch: 'The search finds channels, films and series all at once.',
  atvSettings: 'Picture, sound and subtitles: the settings lie at the bottom of the menu.',
  atvShellRail: 'Press left at any time to open the menu.',
  didYouKnow: 'Did you know?',
  mobileBackground: 'The sound goes on when you leave the application.',
  mobileDoubleTap: 'Tap twice on the side of the film to jump ten seconds.',
  mobileLongPress: 'Keep your finger on the film to watch it faster.',
  mobilePinch: 'Spread two fingers to fill the whole screen.',
  mobileVolume: 'Swipe up or down on the right half of the film for the volume.',
} as const;
export default tips;

declare module 'i18next' {
  interface Texts {
    tips: typeof tips;
  }
}
