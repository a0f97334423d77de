// Until a deal is made, the two sides of a listing meet only on the exchange: phones, mail addresses and
// messenger links in their texts are hidden.

export const HIDDEN_CONTACT = "[контакт скрыт]";
export const HIDDEN_PHONE = "[телефон скрыт]";

const LINK_HOSTS = [
  "t.me",
  "telegram.me",
  "wa.me",
  "api.whatsapp.com",
  "chat.whatsapp.com",
  "vk.com",
  "vk.ru",
  "max.ru",
  "ok.ru",
];

const MAIL = String.raw`[\p{L}\p{N}._%+-]+@[\p{L}\p{N}.-]+\.\p{L}{2,}`;
const LINK = String.raw`(?:https?:\/\/)?(?:www\.)?(?:${LINK_HOSTS.join("|").replaceAll(".", "\\.")})\/[^\s,;)]*`;
const HANDLE = String.raw`(?<![\p{L}\p{N}_])@[a-z][a-z0-9_]{3,}`;
const CONTACT = new RegExp([MAIL, LINK, HANDLE].join("|"), "giu");

const GAP = String.raw`[\s\-–—.]*`;
const COUNTRY = String.raw`(?:\+\s?7|(?<![\d+])[78])`;
const FULL = `${COUNTRY}${GAP}\\(?${GAP}\\d{3}${GAP}\\)?${GAP}\\d{3}${GAP}\\d{2}${GAP}\\d{2}(?!\\d)`;
const MOBILE = String.raw`(?<![\d+])\(?9\d{2}\)?${GAP}\d{3}${GAP}\d{2}${GAP}\d{2}(?!\d)`;
const LOCAL = String.raw`(?<![\d\-–])\d{3}[\-–]\d{2}[\-–]\d{2}(?![\d\-–])`;
const PHONE = new RegExp([FULL, MOBILE, LOCAL].join("|"), "g");

export function hideContacts(text: string): string {
  return text.replace(CONTACT, HIDDEN_CONTACT).replace(PHONE, HIDDEN_PHONE);
}

/** Warns the customer of contacts in a listing's texts before they are hidden. */
export function contactsInTextWarning(title: string, description: string | null | undefined): string | null {
  const holdsContacts = (text: string | null | undefined) => !!text && hideContacts(text) !== text;
  const places = [holdsContacts(title) && "заголовке", holdsContacts(description) && "описании"].filter(
    Boolean,
  );
  if (places.length === 0) return null;
  return `В ${places.join(" и ")} есть телефон, почта или мессенджер — на бирже они будут скрыты. Контакт на объекте укажите в карточке объекта: он откроется выбранному исполнителю.`;
}
