const languageInvite = {
  title: 'Korvello بالبرتغالية؟',
  body: 'جهازك باللغة البرتغالية، وKorvello يتحدثها أيضًا.',
  accept: 'التبديل إلى البرتغالية',
  decline: 'لا، شكرًا',
};
export default languageInvite;
