export default {
  close: 'Fechar',
  privacyContent:
    'Guardamos aquilo de que o serviço precisa: o seu e-mail, os seus perfis, as suas playlists com os dados de acesso, os seus favoritos e até onde viu.\n\nServe para encontrar tudo em cada um dos seus dispositivos. Não vendemos estes dados nem os usamos para publicidade.\n\nA sua palavra-passe é guardada apenas numa forma que ninguém consegue ler. O que vê vem diretamente do seu fornecedor, que vê a sua ligação.\n\nQuando elimina a sua conta nas definições, tudo isto é eliminado com ela.',
  privacyPolicy: 'Política de privacidade',
  termsContent:
    'O Korvello reproduz os canais, filmes e séries das playlists que adiciona. Não traz conteúdos próprios, e nós não somos o fornecedor dos seus.\n\nUse apenas playlists que tem o direito de usar. É responsável pelo que adiciona e vê.\n\nA sua conta é para si e para a sua casa. Guarde a palavra-passe só para si e avise-nos se outra pessoa a conhecer.\n\nPodemos alterar ou terminar partes do serviço e avisaremos com antecedência. Pode eliminar a sua conta a qualquer momento nas definições.',
  termsOfUse: 'Termos de utilização',
  privacyPolicySubtitle: 'O que acontece aos seus dados',
  termsOfUseSubtitle: 'As regras de utilização do Korvello',
};
