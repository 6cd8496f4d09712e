const languageInvite = {
  title: 'هل تريد Korvello بالبرتغالية؟',
  body: 'جهازك باللغة البرتغالية، وKorvello يتحدثها أيضًا.',
  accept: 'التبديل إلى البرتغالية',
  decline: 'لا، شكرًا',
};
export default languageInvite;
