export default {
  close: 'Fechar',
  privacyContent:
    'Guardamos aquilo de que o serviço precisa: seu e-mail, seus perfis, suas playlists com os dados de acesso, seus favoritos e até onde você assistiu.\n\nIsso serve para você encontrar tudo em cada um dos seus dispositivos. Não vendemos esses dados nem os usamos para publicidade.\n\nSua senha é guardada apenas em uma forma que ninguém consegue ler. O que você assiste vem direto do seu provedor, que vê sua conexão.\n\nQuando você exclui sua conta nas configurações, tudo isso é excluído junto.',
  privacyPolicy: 'Política de privacidade',
  termsContent:
    'O Korvello reproduz os canais, filmes e séries das playlists que você mesmo adiciona. Ele não traz conteúdo próprio, e nós não somos o provedor do seu.\n\nUse apenas playlists que você tem o direito de usar. Você é responsável pelo que adiciona e assiste.\n\nSua conta é para você e sua casa. Guarde a senha só para você e avise-nos se outra pessoa a conhecer.\n\nPodemos mudar ou encerrar partes do serviço e avisaremos com antecedência. Você pode excluir sua conta a qualquer momento nas configurações.',
  termsOfUse: 'Termos de uso',
  privacyPolicySubtitle: 'O que acontece com seus dados',
  termsOfUseSubtitle: 'As regras de uso do Korvello',
};
