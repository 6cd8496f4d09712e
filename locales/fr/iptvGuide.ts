export default {
  title: 'Qu’est-ce que l’IPTV ?',
  intro:
    'L’IPTV diffuse la télévision par Internet. L’application lit les chaînes, les films et les séries du service que vous avez choisi.',
  step1Title: 'Prenez un abonnement',
  step1Body:
    'Des opérateurs de télévision et d’Internet proposent l’IPTV, et de nombreuses chaînes sont gratuites.',
  step2Title: 'Trouvez vos identifiants',
  step2Body:
    'Le fournisseur vous donne l’adresse d’un serveur avec un identifiant et un mot de passe, ou un lien vers une playlist.',
  step3Title: 'Ajoutez-les ici',
  step3Body: 'Saisissez-les une fois. Les chaînes, les films et les séries apparaissent ensuite d’eux-mêmes.',
  disclaimer:
    'L’application ne contient aucune chaîne et ne vend pas d’abonnement. N’utilisez que des services qui ont le droit de diffuser ce qu’ils proposent.',
  entryLink: 'Qu’est-ce que l’IPTV ?',
};
