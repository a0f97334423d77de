/**
 * Whether a text says too little to be sent, in the words for "Не хватает": its name, and how long it has to be once
 * something is typed.
 */
export function tooShort(text = "", min = 3, name = "текст"): string | false {
  const { length } = text.trim();
  if (length >= min) return false;
  return length > 0 ? `${name} (от ${min} знаков)` : name;
}
