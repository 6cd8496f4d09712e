/** Applied one after the other: a later rule may build on what an earlier one wrote. */
const ALIASES: readonly (readonly [pattern: RegExp, spelling: string])[] = [
  [/[‐-―]/g, '-'],
  [/\bcanal ?plus\b|\bcanal \+|\bc ?\+ ?(?=\w)|\bcanalplus\b/g, 'canal+ '],
  [/\bcanal\+\s*/g, 'canal+ '],
  [/\bcanal (?=(?:sport|foot|cinema|series|premier|live|docs|kids|family)\b)/g, 'canal+ '],
  [/\bbe ?in ?sports?\b|\bbeinsports?\b/g, 'bein sports'],
  [/\bbein\b(?! sports)/g, 'bein sports'],
  [/\bbein sports (\d+) max\b/g, 'bein sports max $1'],
  [/\bsport ?\.? ?tv\b|\bsporttv\b/g, 'sport tv'],
  [/\bxtra\b/g, 'extra'],
  [/\bsports ?net\b/g, 'sportsnet'],
  [/\bsn ?(one|1|360|east|west|ontario|pacific)\b/g, 'sportsnet $1'],
  [/\bsportsnet 1\b/g, 'sportsnet one'],
  [/^m ?\.\s+|^m\+\s*|\bmovistar ?\+\s*|\bmovistar plus ?\+?\s+/g, 'movistar '],
  [/\bla ?liga\b(?: ?tv\b)?/g, 'laliga'],
  [/\bliga dos campeoes\b/g, 'liga de campeones'],
  [/\b(la chaine )?l ?'? ?equipe\b|\blequipe\b/g, 'lequipe'],
  [/\bbt sports?\b/g, 'tnt sports'],
  [/\b(ckre?c?ke?t|cri?c?ke?t|cricet|criket|crikcet)\b/g, 'cricket'],
  [/\bstar ?sports?\b/g, 'star sports'],
  [/\bsony (?:sports? )?ten ?(\d)\b/g, 'sony sports ten $1'],
  [/\bsony ?six\b/g, 'sony sports ten 5'],
  [/\bsony sports ten 3 hindi\b/g, 'sony sports ten 3'],
  [/\b(disney ?\+? ?hotstar|jio ?hotstar|jio ?cinema|hotstar)\b/g, 'jiohotstar'],
  [/\bwillow ?(tv )?(extra|2)\b/g, 'willow extra'],
  [/\bwillow (tv|cricket|sports?)\b/g, 'willow'],
  [/\bfox sports 501\b/g, 'fox cricket'],
  [/\bkayo sports?\b/g, 'kayo'],
  [/^(nine|9)( network)?$|\bnine network\b|\bchannel ?(nine|9)\b|\b9 ?network\b/g, 'channel 9'],
  [/\bss (?=(?:cricket|football|premier league|laliga|rugby|grandstand|psl)\b)/g, 'supersport '],
  [/\bsuper ?sports?\b/g, 'supersport'],
  [/\bt ?sports\b/g, 't sports'],
  [/\bgazi ?tv\b/g, 'gazi tv'],
  [/\bptv ?sports?\b/g, 'ptv sports'],
  [
    /\bsky sport\b(?= (main event|premier league|football|arena|action|mix|f1|golf|tennis|news|cricket|racing))/g,
    'sky sports',
  ],
  [/\beleven ?sports?\b|\beleven\b/g, 'eleven sports'],
  // Only one of the two groups matches; the other is empty.
  [/\bfox sports ?([12])\b|\bfs([12])\b/g, 'fox sports $1$2'],
  [/\bespn ?2\b/g, 'espn 2'],
  [/\btva sports?\b/g, 'tva sports'],
  [/\b(?:ard )?das erste\b/g, 'ard'],
  [/\bpro ?sieben\b/g, 'pro 7'],
  [/^(rai|rts|srf|orf) (?:uno|un|eins)$/g, '$1 1'],
  [/^(rai|rts|srf) (?:due|deux|zwei)$/g, '$1 2'],
  [/^tve (?=la \d)|^rtbf (?=la une\b)/g, ''],
  [/^(la \d) tve$/g, '$1'],
  [/^een$/g, 'vrt 1'],
  [/\bnovasports\b/g, 'nova sports'],
  [/\babu dhabi sports?\b/g, 'ad sports'],
  [/\bal kass\b/g, 'alkass'],
  [/\b(alkass|ssc|dazn) sports?\b/g, '$1'],
  // These send nothing but news.
  [/\b(al jazeera|al arabiya|bbc world|i ?24) news\b/g, '$1'],
  // "ESPN+", "LIGUE 1+ 6" and "TF1 +1"
  [/(?<!\bcanal) ?\+/g, ' plus '],
];

/**
 * Most names have no alias, and one test is much faster than all replacements. Except for "+" and dashes
 * every pattern begins with a word, so that the test looks only at the beginnings of words.
 */
const HAS_ALIAS = new RegExp(`[+‐-―]|\\b(?:${ALIASES.map(([pattern]) => pattern.source).join('|')})`);

/** Spells the families of (mostly sports) channels in one way. Expects lower case. */
export const applyChannelAliases = (text: string) =>
  HAS_ALIAS.test(text)
    ? ALIASES.reduce((aliased, [pattern, spelling]) => aliased.replace(pattern, spelling), text)
    : text;
