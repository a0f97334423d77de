import { hasKept } from "@/core/taken";
import type { PickedPhoto } from "@/media/takePhoto";
import { measurementNumber, plainNumber } from "@/model/requests/tolerances";
import { tooShort } from "@/ui/tooShort";
import { remarkIn } from "./reviewRules";
import { type AcceptanceRemark, type AcceptanceReviewList, MIN_NOTE } from "./reviews";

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

/** What the remark asks for and the answer lacks. A photo that an earlier answer had still counts. */
export function replyLacks(remark: AcceptanceRemark, typed: TypedReply, hasPhoto: boolean): string[] {
  const { requiresRemeasurement, visitEvidence, response } = remark;
  const lacks = [
    tooShort(typed.note, MIN_NOTE, "что исправили"),
    ((visitEvidence === "MEASUREMENT" && !typed.visitMeasurement.trim()) ||
      (requiresRemeasurement && measurementNumber(typed.remeasurement) === null)) &&
      "повторный замер",
    visitEvidence === "PHOTO" && !hasPhoto && !response?.photoId && "фото исправления",
  ];
  return lacks.filter((lack) => typeof lack === "string");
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

export interface Reply {
  reviewId: string;
  fields: ReturnType<typeof replyFields>;
  photo: PickedPhoto | undefined;
}

/** The server shows this very answer, and did not before. */
export function showsReply(
  now: AcceptanceReviewList,
  before: AcceptanceReviewList | undefined,
  { reviewId, fields, photo }: Reply,
): boolean {
  const { key, remeasurement, ...texts } = fields;
  const [response, old] = [now, before].map((list) => remarkIn(list, reviewId, key)?.response);
  if (!response || response.at === old?.at || !hasKept(response, texts)) return false;
  if (photo && (!response.photoId || response.photoId === old?.photoId)) return false;
  return remeasurement === undefined || response.remeasurement?.value === measurementNumber(remeasurement);
}
