export default {
  channelNotAvailable: "Cette chaîne n'est pas dans votre playlist",
};
