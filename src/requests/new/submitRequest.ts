import { api } from "@/core/api";
import { at } from "@/core/at";
import { messageOf } from "@/core/errors";
import { hasKept } from "@/core/taken";
import type { PickedPhoto } from "@/media/takePhoto";
import { uploadPickedWithRetry } from "@/media/uploadPicked";
import { updateRequestSchema } from "@/model/requests/requestBodies";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { splitTemplateParts } from "@/model/templates/workTypes";
import { formVersion } from "@/ui/formVersion";
import { editTexts } from "../edit/editRules";
import { repeatReturnOperation } from "../intakes/repeatActions";
import type { NewRequestBody, RequestDraft } from "./newRequestRules";

interface Submission {
  draft: Pick<RequestDraft, "template" | "intake" | "repeatAction" | "performer">;
  body: NewRequestBody;
  photos: readonly PickedPhoto[];
  /** Where a company that did the repair before gets it again. */
  city: string;
  /** Belongs to the wizard, so that a request whose answer was lost isn't made twice. */
  key: string;
  /** The body has changed since a try that may have made the request. */
  isChanged?: boolean;
  /** Whose request it is. */
  user?: string | undefined;
  /** The user plans parts. */
  stock: boolean;
}

export interface Created {
  request: RequestDetail;
  failedPhotos: PickedPhoto[];
  /** It was made of an earlier try, and what was typed since did not reach it. */
  isOutdated: boolean;
  /** What did not work besides. */
  notes: string[];
}

/** The title and text about photos that have not arrived. */
export const createdText = ({ request, failedPhotos }: Pick<Created, "request" | "failedPhotos">) =>
  [`Заявка ${request.number} создана`, `Фото, которые ещё не загружены: ${failedPhotos.length}.`] as const;

export const problemPhotosPath = (requestId: string) => at("requests", requestId, "problem-photos");

/** Creates the request, then adds to it what it can: once it exists, no later failure takes it back. */
export async function submitRequest({
  draft,
  body,
  photos,
  city,
  key,
  isChanged,
  user,
  stock,
}: Submission): Promise<Created> {
  const request = await api<RequestDetail>(at("requests"), { method: "POST", body, idempotencyKey: key });
  const { id, status, listing } = request;
  const isOutdated = !!isChanged && !says(request, body) && !(await correct(request, body, user));
  const failedPhotos = await uploadPickedWithRetry(problemPhotosPath(id), photos, user);

  const notes: string[] = [];
  const follow = async ({ method = "POST", path, body }: Call, failed: (failure: unknown) => string) => {
    try {
      await api(path, { method, body, user });
    } catch (failure) {
      notes.push(failed(failure));
    }
  };
  const parts = stock && draft.template ? splitTemplateParts(draft.template.parts).catalog : [];
  if (parts.length > 0) {
    const planned = parts.map(({ partId, quantity }) => ({ partId, warehouseId: null, quantity }));
    await follow(
      { method: "PUT", path: at("requests", id, "planned-parts"), body: { parts: planned } },
      () => "Запчасти шаблона не добавились — добавьте их в карточке заявки",
    );
  }

  const { intake, repeatAction, performer } = draft;
  // The server itself closes a message that a repeat action was started on.
  if (intake && !repeatAction) {
    await follow(
      { path: at("intakes", intake.id, "convert"), body: { requestId: id } },
      () => "Обращение не отмечено разобранным — отметьте его в «Обращениях»",
    );
  }
  if (repeatAction === "RETURN" && performer && status === "DRAFT" && !listing) {
    await follow(
      repeatReturnOperation(id, performer, city),
      (failure) => `Передача прежнему исполнителю не выполнена. ${messageOf(failure, "Проверьте связь")}`,
    );
  }
  return { request, failedPhotos, isOutdated, notes };
}

/** Whether the request is what was asked for. */
function says({ equipment, site, ...request }: RequestDetail, body: NewRequestBody): boolean {
  const sent = updateRequestSchema.safeParse(body).data;
  if (!sent) return false;
  const { start: _, workTypeIds: __, ...asked } = sent;
  return hasKept({ ...request, equipmentId: equipment.id, siteId: site.id }, asked);
}

/** Brings a request up to what was typed last, unless somebody has changed it since. Gives whether it is so now. */
async function correct(request: RequestDetail, body: NewRequestBody, user?: string): Promise<boolean> {
  const path = at("requests", request.id);
  const read = () => api<RequestDetail>(path, { user });
  const seen = (now: RequestDetail) => ({ version: now.updatedAt, sent: JSON.stringify(editTexts(now)) });
  const { send } = formVersion(seen(request), async () => seen(await read()));
  try {
    await send((ifMatch) => api(path, { method: "PATCH", body, ifMatch, user }));
    return true;
  } catch {
    // The answer alone may have been lost.
    const now = await read().catch(() => null);
    return !!now && says(now, body);
  }
}

interface Call {
  method?: string;
  path: string;
  body: unknown;
}
