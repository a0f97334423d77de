import { api } from "@/core/api";
import { at } from "@/core/at";
import { messageOf } from "@/core/errors";
import { hasKept } from "@/core/taken";
import type { PickedPhoto } from "@/media/takePhoto";
import { uploadPickedWithRetry } from "@/media/uploadPicked";
import type { Intake } from "@/model/requests/intakes";
import { updateRequestSchema } from "@/model/requests/requestBodies";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { splitTemplateParts } from "@/model/templates/workTypes";
import { formVersion } from "@/ui/formVersion";
import { editTexts } from "../edit/editRules";
import { isReturned, repeatReturnOperation } from "../intakes/repeatActions";
import type { NewRequestBody, RequestDraft } from "./newRequestRules";

interface Submission {
  draft: Pick<RequestDraft, "template" | "intake" | "repeatAction" | "performer">;
  body: NewRequestBody;
  photos: readonly PickedPhoto[];
  /** Where a company that did the repair before gets it again. */
  city: string;
  /** Belongs to the wizard, so that a request whose answer was lost isn't made twice. */
  key: string;
  /** What was sent with this key before: the server may have made the request of any of these. */
  earlier?: readonly NewRequestBody[];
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
  earlier = [],
  user,
  stock,
}: Submission): Promise<Created> {
  const made = await api<RequestDetail>(at("requests"), { method: "POST", body, idempotencyKey: key });
  const isChanged = earlier.some((one) => JSON.stringify(one) !== JSON.stringify(body));
  const asked = { ...emptied(earlier), ...body };
  const request = isChanged && lackedBy(made, asked).length > 0 ? await correct(made, asked, user) : made;
  const { id, status, listing } = request;
  const lacks = isChanged ? lackedBy(request, asked) : [];
  const isOutdated = lacks.includes("texts");
  const failedPhotos = await uploadPickedWithRetry(problemPhotosPath(id), photos, user);

  const notes = lacks.flatMap((lack) => LACK_NOTES[lack] ?? []);
  const follow = async (
    { path, body }: Call,
    failed: (failure: unknown) => string,
    isDone = async () => false,
  ) => {
    try {
      await api(path, { method: "POST", body, user });
    } catch (failure) {
      // The answer alone may have been lost.
      if (!(await isDone().catch(() => false))) notes.push(failed(failure));
    }
  };
  const parts = stock && draft.template ? splitTemplateParts(draft.template.parts).catalog : [];
  if (parts.length > 0) {
    const isPlanned = await planParts(id, parts, earlier.length > 0, user).catch(() => false);
    if (!isPlanned) notes.push("Запчасти шаблона не добавились — добавьте их в карточке заявки");
  }

  const { intake, repeatAction, performer } = draft;
  // The server itself closes a message that a repeat action was started on.
  if (intake && !repeatAction) {
    await follow(
      { path: at("intakes", intake.id, "convert"), body: { requestId: id } },
      () => "Обращение не отмечено разобранным — отметьте его в «Обращениях»",
      async () => (await api<Intake>(at("intakes", intake.id), { user })).status !== "NEW",
    );
  }
  if (repeatAction === "RETURN" && performer && status === "DRAFT" && !listing) {
    await follow(
      repeatReturnOperation(id, performer, city),
      (failure) => `Передача прежнему исполнителю не выполнена. ${messageOf(failure, "Проверьте связь")}`,
      async () => isReturned(await api<RequestDetail>(at("requests", id), { user }), performer),
    );
  }
  return { request, failedPhotos, isOutdated, notes };
}

/**
 * Plans a template's parts, and tells whether the request has them all. The list replaces what is there: a request that
 * an earlier try has made may have parts since, reserved by a colleague.
 */
async function planParts(
  requestId: string,
  parts: readonly { partId: string; quantity: number }[],
  isRepeated: boolean,
  user?: string,
): Promise<boolean> {
  const path = at("requests", requestId);
  const read = () => api<RequestDetail>(path, { user });
  const hasAll = (request: RequestDetail) =>
    parts.every(({ partId }) => request.parts.some((part) => part.partId === partId));
  const now = isRepeated ? await read() : null;
  if (now && now.parts.length > 0) return hasAll(now);
  const planned = parts.map(({ partId, quantity }) => ({ partId, warehouseId: null, quantity }));
  try {
    await api(at("requests", requestId, "planned-parts"), {
      method: "PUT",
      body: { parts: planned },
      ifMatch: now?.updatedAt,
      user,
    });
    return true;
  } catch {
    // The answer alone may have been lost.
    return hasAll(await read());
  }
}

type Lack = "texts" | "draft" | "start" | "template" | "noTemplate";

/** Said of what the form for corrections can't mend. */
const LACK_NOTES: Partial<Record<Lack, string>> = {
  draft: "Она уже в работе: черновиком не сохранилась",
  start: "Она осталась черновиком — начните работу в её карточке",
  template: "Выбранный шаблон в неё не попал",
};

/** What an earlier try named and the last one leaves out, as nothing. */
function emptied(earlier: readonly NewRequestBody[]): Partial<NewRequestBody> {
  return {
    ...(earlier.some(({ plannedAt }) => plannedAt) && { plannedAt: null }),
    ...(earlier.some(({ workTypeIds }) => workTypeIds) && { workTypeIds: [] }),
  };
}

const templatesOf = ({ workTypes }: RequestDetail) => (workTypes ?? []).map(({ id }) => id);

/** What a request has otherwise than it was asked for. */
function lackedBy(request: RequestDetail, body: NewRequestBody): Lack[] {
  const sent = updateRequestSchema.safeParse(body).data;
  if (!sent) return ["texts"];
  const { start, workTypeIds, ...asked } = sent;
  const { equipment, site, status, ...texts } = request;
  const lacks = [
    !hasKept({ ...texts, equipmentId: equipment.id, siteId: site.id }, asked) && "texts",
    start === false && status !== "DRAFT" && "draft",
    start === true && status === "DRAFT" && "start",
    !hasKept({ workTypeIds: templatesOf(request) }, { workTypeIds }) &&
      (workTypeIds?.length ? "template" : "noTemplate"),
  ] as const;
  return lacks.filter((lack) => lack !== false);
}

/** Brings a request up to what was typed last, unless somebody has changed it since. Gives it as it is then. */
async function correct(made: RequestDetail, body: NewRequestBody, user?: string): Promise<RequestDetail> {
  const path = at("requests", made.id);
  const read = () => api<RequestDetail>(path, { user });
  const seen = (now: RequestDetail) => ({
    version: now.updatedAt,
    sent: JSON.stringify([editTexts(now), templatesOf(now)]),
  });
  const { send } = formVersion(seen(made), async () => seen(await read()));
  try {
    const answer = await send((ifMatch) =>
      api<RequestDetail | undefined>(path, { method: "PATCH", body, ifMatch, user }),
    );
    return answer?.id ? answer : await read();
  } catch {
    // The answer alone may have been lost.
    return read().catch(() => made);
  }
}

interface Call {
  path: string;
  body: unknown;
}
