import { ADDITION_STATUS_LABELS } from "@/model/requests/additionStatuses";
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

type Signer = Record<"signerName" | "signerPosition", string | null>;

export const signedBy = ({ signerName, signerPosition }: Signer): string =>
  `подписал ${[signerName, signerPosition].filter(Boolean).join(", ")}`;

/** The answer with its signer, as the addition will show it. */
export const signedAnswer = ({
  agree,
  reason,
  ...signer
}: Signer & Pick<AdditionSignature, "agree" | "reason">): string => {
  const { APPROVED, REJECTED } = ADDITION_STATUS_LABELS;
  const answer = agree ? APPROVED : [REJECTED, reason].filter(Boolean).join(": ");
  return signer.signerName ? `${answer} — ${signedBy(signer)}` : answer;
};

/** What the user reads once the answer to an addition is in the queue. */
export const signatureKept = (agree: boolean): [title: string, text: string] =>
  agree
    ? ["Согласовано", "Подпись уйдёт на сервер, как только будет связь. Можно делать эти работы"]
    : ["Заказчик отказался", "Эти работы не выполняйте — их не будет в акте"];
