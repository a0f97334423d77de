import { measurementNumber, plainNumber } from "@/model/requests/tolerances";
import { type AcceptanceRemark, MIN_NOTE } from "./reviews";

/** An engineer's answer to one remark, as typed. */
interface TypedReply {
  note: string;
  visitMeasurement: string;
  remeasurement: string;
}

/** An answer is corrected rather than written anew. */
export function lastReply({ response }: AcceptanceRemark): TypedReply {
  const { note = "", visitMeasurement = "", remeasurement } = response ?? {};
  return { note, visitMeasurement, remeasurement: remeasurement ? plainNumber(remeasurement.value) : "" };
}

/** The answer brings all that the remark asks for. A photo that an earlier answer had still counts. */
export function replyIsReady(remark: AcceptanceRemark, typed: TypedReply, hasPhoto: boolean): boolean {
  const { requiresRemeasurement, visitEvidence, response } = remark;
  if (requiresRemeasurement && measurementNumber(typed.remeasurement) === null) return false;
  if (visitEvidence === "MEASUREMENT" && !typed.visitMeasurement.trim()) return false;
  if (visitEvidence === "PHOTO" && !hasPhoto && !response?.photoId) return false;
  return typed.note.trim().length >= MIN_NOTE;
}

/** The texts that are sent: only those that the remark asks for. */
export function replyFields(remark: AcceptanceRemark, typed: TypedReply) {
  const { key, visitEvidence, requiresRemeasurement } = remark;
  return {
    key,
    note: typed.note,
    visitMeasurement: visitEvidence === "MEASUREMENT" ? typed.visitMeasurement : undefined,
    remeasurement: requiresRemeasurement ? typed.remeasurement : undefined,
  };
}
