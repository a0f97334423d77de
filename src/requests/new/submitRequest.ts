import { api } from "@/core/api";
import { at } from "@/core/at";
import { messageOf } from "@/core/errors";
import type { PickedPhoto } from "@/media/takePhoto";
import { uploadPickedWithRetry } from "@/media/uploadPicked";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { splitTemplateParts } from "@/model/templates/workTypes";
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
  const failedPhotos = await uploadPickedWithRetry(problemPhotosPath(id), photos, user);

  const notes: string[] = [];
  const follow = async ({ method = "POST", path, body }: Call, failed: (failure: unknown) => string) => {
    try {
      await api(path, { method, body, user });
    } catch (failure) {
      notes.push(failed(failure));
    }
  };
  if (isChanged) {
    await follow(
      { method: "PATCH", path: at("requests", id), body },
      () => "Прошлая отправка дошла до сервера, а новые правки — нет: внесите их в карточке заявки",
    );
  }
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
  return { request, failedPhotos, notes };
}

interface Call {
  method?: string;
  path: string;
  body: unknown;
}
