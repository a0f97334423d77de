import { api } from "@/core/api";
import { at } from "@/core/at";
import { ApiError, isTemporaryError, OFFLINE_MESSAGE } from "@/core/errors";
import type { Intake } from "@/model/requests/intakes";

/** Counts as a refusal: no request has been sent that might have arrived. */
const UNREAD = new ApiError(409, { code: "INTAKE_UNREAD", message: OFFLINE_MESSAGE });

/** What to say before a second request is made of a customer's message; nothing while nobody has handled it. */
export async function handledWarning(intakeId: string, user?: string): Promise<string | null> {
  const message = await api<Intake>(at("intakes", intakeId), { user }).catch((failure) => {
    if (isTemporaryError(failure)) throw UNREAD;
    return null;
  });
  if (!message || message.status === "NEW") return null;
  const { request } = message;
  return request
    ? `По обращению уже создана заявка ${request.number}. Нажмите ещё раз, если нужна ещё одна`
    : "Обращение уже разобрано. Нажмите ещё раз, если заявка всё же нужна";
}
