export const escapeHtml = (text: string) =>
  text.replaceAll("&", "&amp;").replaceAll("<", "&lt;").replaceAll(">", "&gt;").replaceAll('"', "&quot;");

export const unescapeHtml = (html: string) =>
  html.replaceAll("&nbsp;", " ").replace(/&(?:[a-z][a-z\d]*|#\d+|#x[\da-f]+);/gi, characterOf);

const characterOf = (entity: string) =>
  new DOMParser().parseFromString(entity, "text/html").body.textContent ?? entity;
