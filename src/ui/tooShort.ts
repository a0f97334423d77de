/**
 * Whether a text says too little to be sent, in the words for "Не хватает": its name, and how long it has to be once
 * something is typed.
 */
export function tooShort(text = "", min = 3, name = "текст"): string | false {
  const { length } = text.trim();
  if (length >= min) return false;
  return length > 0 ? `${name} (от ${min} знаков)` : name;
}

/** The same in the words beside a button that refuses, next to one that needs no comment. */
export function refusalLacks(text?: string, min?: number): string | false {
  const lack = tooShort(text, min, "комментарий");
  return lack && `Чтобы отказать, напишите ${lack}`;
}
