import { type SignaturePath, signatureError } from "@/model/requests/signatures";

/** The answer of the customer's representative on site. */
export interface AdditionSignature {
  agree: boolean;
  signerName: string;
  signerPosition: string;
  path: SignaturePath;
  /** When he signed, however much later it is sent. */
  signedAt: string;
  /** Why he refuses. */
  reason?: string;
}

interface Typed {
  name: string;
  position: string;
  reason: string;
}

/** The answer as typed and drawn; nothing while something is missing. */
export function additionSignature(
  typed: Typed,
  agree: boolean,
  path: SignaturePath | null,
): AdditionSignature | null {
  const [signerName, signerPosition, reason] = [
    typed.name.trim(),
    typed.position.trim(),
    typed.reason.trim(),
  ];
  if (!path || signatureError(path) || signerName.length < 3 || signerPosition.length < 2) return null;
  if (!agree && reason.length < 3) return null;
  const signedAt = new Date().toISOString();
  return { agree, signerName, signerPosition, path, signedAt, ...(!agree && { reason }) };
}

/** What the user reads once the answer to an addition is in the queue. */
export const signatureKept = (agree: boolean): [title: string, text: string] =>
  agree
    ? ["Согласовано", "Подпись уйдёт на сервер, как только будет связь. Можно делать эти работы"]
    : ["Заказчик отказался", "Эти работы не выполняйте — их не будет в акте"];
