/** A Russian number in the platform's written form, "+7 900 000-00-01"; any other text only trimmed. */
export function normalizePhone(text: string): string {
  const typed = text.trim();
  const number = /^\+?[\d\s().-]+$/.test(typed) && nationalNumber(typed);
  return number ? number.replace(/^(...)(...)(..)(..)$/, "+7 $1 $2-$3-$4") : typed;
}

/** The ten digits after the country code. Ten that begin with "89" are a mobile number with one digit missing. */
function nationalNumber(typed: string): string | undefined {
  const digits = typed.replace(/\D/g, "");
  const pattern = typed.startsWith("+") ? /^7(\d{10})$/ : /^(?:[78](\d{10})|((?!89)[3489]\d{9}))$/;
  const match = pattern.exec(digits);
  return match?.[1] ?? match?.[2];
}

/** Dials the number, whatever stands between its digits. */
export const telLink = (phone: string): `tel:${string}` => `tel:${phone.replace(/[^\d+]/g, "")}`;
