/*
 * Moves a warranty case between the customer and the service. Each handler first finds the case
 * from its own side, `servicesCase` or `customers`, then builds the new fields and hands them to
 * `change`, which checks the version and writes them into the shared record. Conclusions and work
 * plans use the same functions for both sides, with the step rules in `conclude` and `nextPlan`.
 * File reviews are the exception: they carry a version of their own.
 */
import { randomUUID } from "node:crypto";
import type { Context } from "hono";
import { AppError } from "@/model/server/errors";
import {
  repeatWarrantyInputSchema,
  type WarrantyConclusionInput,
  type WarrantyWorkPlanInput,
  warrantyConclusionInputSchema,
  warrantyFileReviewSchema,
  warrantyInboxQuerySchema,
  warrantyMaterialsUploadSchema,
  warrantyResponseInputSchema,
  warrantyWindowQuerySchema,
  warrantyWorkPlanInputSchema,
} from "@/model/warranty/repeatBodies";
import { WARRANTY_MATERIAL_BATCH_LIMIT, WARRANTY_MATERIAL_MAX_BYTES } from "@/model/warranty/repeatCodes";
import type { WarrantyWindow } from "@/model/warranty/repeatRecords";
import { bodyOf, checked, type Env, notFound, queryOf } from "../http";
import { subsystem } from "../subsystem";
import { photoAnswer } from "./photos";
import { customersCase, inboxItem, isMaterial, type RepeatCase, sampleRepeatCases } from "./repeatCase";
import { assertMay, may, visibleRequest } from "./requestRules";

const HOUR = 3_600_000;
const stale = () => new AppError("STALE_VERSION", "Обращение изменили, пока вы его смотрели");
/**
 * For a step that does not fit the state of the case, whereas `stale` is for a version that has
 * moved on.
 */
const refused = () => new AppError("INVALID_TRANSITION", "Обращение уже на другом шаге");

/** Repairs that did not hold: the customer follows his case on the request, the service works it in its inbox. */
export const repeatRepairs = subsystem(sampleRepeatCases, (routes, world) => {
  const now = () => new Date().toISOString();
  // A case has the id of its repeat request, so the request must exist for as long as the case
  // does.
  const requestOf = ({ id }: RepeatCase) => world.requests.find((request) => request.id === id)!;
  const isServices = (c: Context<Env>, { service }: RepeatCase) =>
    service === c.var.user.company && may(c.var.user, "request:update");

  // Another company's case and a missing right give the same not-found answer as an unknown id, so
  // the reply does not reveal that the case exists.
  const servicesCase = (c: Context<Env>): RepeatCase => {
    const found = world.repeatRepairs.find((record) => record.id === c.req.param("id"));
    if (!found || !isServices(c, found)) throw notFound("Обращение не найдено");
    return found;
  };
  // Starts from the request, so visibility is settled before the case is looked for; a request
  // that has no case ends as not found.
  const customers = (c: Context<Env>): RepeatCase => {
    const { id } = visibleRequest(world, c);
    assertMay(c.var.user, "request:update");
    const found = world.repeatRepairs.find((record) => record.id === id);
    if (!found) throw notFound("Заявка ничего не повторяет");
    return found;
  };
  // The version is compared before anything is written, and a missing header counts as stale. The
  // record is changed in place, with the new revision and time last so that `fields` cannot
  // override them. Setting `steppedAt` starts the waiting days again from zero.
  const change = (c: Context<Env>, record: RepeatCase, fields: Partial<RepeatCase>) => {
    if (c.req.header("If-Match") !== String(record.revision)) throw stale();
    Object.assign(record, fields, { revision: record.revision + 1, steppedAt: now() });
  };

  const INBOX = "/requests/warranty-inbox";
  routes.get(INBOX, (c) => {
    const { overdue } = queryOf(c, warrantyInboxQuerySchema);
    // The filter for late cases comes after the items are built, because overdue is worked out
    // then and not stored.
    const items = world.repeatRepairs
      .filter((record) => isServices(c, record))
      .map((record) => inboxItem(record, requestOf(record)));
    return c.json(overdue ? items.filter(({ deadline }) => deadline.overdue) : items);
  });

  routes.put(`${INBOX}/:id/response`, async (c) => {
    const record = servicesCase(c);
    const body = await bodyOf(c, warrantyResponseInputSchema);
    const common = { note: body.note, updatedAt: now(), responsibleId: c.var.user.id };
    // What was agreed before carries over. Taking the case sets a new due day and keeps the list
    // of materials; asking for materials keeps the due day, or null at the first response, and
    // replaces the list just when the body has one.
    const { dueOn = null, requiredMaterials } = record.response ?? {};
    change(c, record, {
      response:
        body.action === "TAKE"
          ? { ...common, status: "IN_PROGRESS", dueOn: body.dueOn, requiredMaterials }
          : {
              ...common,
              status: "WAITING_MATERIALS",
              dueOn,
              requiredMaterials: "requiredMaterials" in body ? body.requiredMaterials : requiredMaterials,
            },
    });
    return c.body(null, 204);
  });

  routes.post(`${INBOX}/:id/materials`, async (c) => {
    const record = customers(c);
    // With `all`, a field sent several times arrives as an array and one sent once as a single
    // value; wrapping and flattening below makes both a list.
    const { files: given = [], ...fields } = await c.req.parseBody({ all: true });
    const { note, replacesId } = checked(warrantyMaterialsUploadSchema, fields);
    const files = [given].flat().filter((file) => file instanceof File);
    // A replacement stands for one earlier file, so just one may come with it.
    const limit = replacesId ? 1 : WARRANTY_MATERIAL_BATCH_LIMIT;
    if (files.length > limit || files.some((file) => file.size > WARRANTY_MATERIAL_MAX_BYTES)) {
      throw new AppError("FILE_TOO_LARGE", "До трёх файлов по 20 МБ");
    }
    if (!files.every(isMaterial)) throw new AppError("VALIDATION_ERROR", "Нужны фото, видео MP4 или PDF");
    // The same id names the stored file and its entry on the case, which is how the entry leads
    // back to the content.
    const materials = files.map((file) => {
      const id = randomUUID();
      world.photoFiles.set(id, file);
      return {
        id,
        name: file.name,
        mimeType: file.type,
        createdAt: now(),
        ...(replacesId && { replacesId }),
      };
    });
    const { response } = record;
    // New files are appended; a replaced one stays in the list and the new entry points to it by
    // `replacesId`. An empty note keeps the one already in the response, and a case without a
    // response stays without one.
    change(c, record, {
      materials: [...record.materials, ...materials],
      response: response && {
        ...response,
        status: "MATERIALS_PROVIDED",
        note: note || response.note,
        updatedAt: now(),
      },
    });
    return c.body(null, 204);
  });

  const FILE = `${INBOX}/:id/materials/:fileId`;
  routes.get(FILE, (c) => photoAnswer(world, c.req.param("fileId")));

  routes.put(`${FILE}/review`, async (c) => {
    const record = servicesCase(c);
    const review = await bodyOf(c, warrantyFileReviewSchema);
    const file = record.materials.find(({ id }) => id === c.req.param("fileId"));
    if (!file) throw notFound("Файл удалён");
    // A file's version is the time of its last review, or of its upload before the first one. Two
    // reviewers of different files therefore do not block each other.
    if (c.req.header("If-Match") !== (file.review?.at ?? file.createdAt)) throw stale();
    file.review = { ...review, at: now() };
    // The revision grows so that writers with an older view of the case are refused, but
    // `steppedAt` stays: a review does not pass the turn or restart the waiting days.
    record.revision += 1;
    return c.body(null, 204);
  });

  // Serves both sides: SEND writes a conclusion, the other actions answer it.
  const conclude = (c: Context<Env>, record: RepeatCase, body: WarrantyConclusionInput) => {
    const { conclusion, conclusionHistory } = record;
    const isWritten = body.action === "SEND";
    // Writing is allowed when there is no conclusion yet or the last one was questioned; answering
    // is allowed while one is SENT. An accepted conclusion is closed to both.
    if (isWritten ? conclusion && conclusion.status !== "QUESTION" : conclusion?.status !== "SENT") {
      throw refused();
    }
    const { action, ...fields } = body;
    const status = action === "SEND" ? "SENT" : action === "ACCEPT" ? "ACCEPTED" : "QUESTION";
    // A new conclusion starts from blank texts, so an omitted one does not come from the
    // questioned version. An answer keeps the texts it answers and changes the status.
    const texts = isWritten ? { coveredWork: "", paidWork: "", reason: "" } : conclusion!;
    const next = { ...texts, ...fields, status, updatedAt: now() } as const;
    // Versions count from 1: with two entries in the history, the next is 3.
    const version = conclusionHistory.length + 1;
    change(c, record, {
      conclusion: next,
      conclusionHistory: [...conclusionHistory, { ...next, version }],
    });
    return c.body(null, 204);
  };

  const plan = (c: Context<Env>, record: RepeatCase, body: WarrantyWorkPlanInput) => {
    // The next plan is worked out before `change` compares versions, so a step that does not fit
    // is reported ahead of a stale version.
    change(c, record, { workPlan: nextPlan(record.workPlan, body) });
    return c.body(null, 204);
  };

  // Returns a new plan and leaves `before` untouched, which matters because the version check that
  // may still refuse it comes afterwards.
  const nextPlan = (before: RepeatCase["workPlan"], body: WarrantyWorkPlanInput): RepeatCase["workPlan"] => {
    const at = now();
    // Planning again starts a new plan; a booking or move from the old one is not carried over.
    // Tasks are matched by exact title, so one that keeps its title keeps its id and result, and a
    // reworded one starts as new.
    if (body.action === "PLAN") {
      const { action: _, tasks, ...fields } = body;
      const assigneeName = world.users.find(({ id }) => id === body.assigneeId)?.fullName;
      const known = before?.tasks ?? [];
      return {
        ...fields,
        ...(assigneeName && { assigneeName }),
        updatedAt: at,
        tasks: tasks.map(
          (title) => known.find((task) => task.title === title) ?? { id: randomUUID(), title },
        ),
      };
    }
    // The remaining actions work on a plan, so they are refused until there is one.
    if (!before) throw refused();
    // `rest` is the plan without its pending move; CONFIRM_MOVE builds on it so that the settled
    // move disappears.
    const { move, ...rest } = before;
    // Times are compared as text, so the client must send back `startsAt` exactly as it was
    // offered.
    const windowAt = (windows: readonly WarrantyWindow[] = [], startsAt = "") =>
      windows.find((window) => window.startsAt === startsAt);
    switch (body.action) {
      case "DONE":
        return {
          ...before,
          updatedAt: at,
          tasks: before.tasks.map((task) =>
            task.id === body.taskId ? { ...task, completedAt: at, result: body.result } : task,
          ),
        };
      case "CONFIRM_DATE": {
        const booking = windowAt(before.windows, body.startsAt);
        const dateResponse = { status: "CONFIRMED", at } as const;
        return { ...before, updatedAt: at, dateResponse, ...(booking && { booking }) };
      }
      // With a booking the visit stays booked and a move with a reason but no windows is opened;
      // without one the offered dates are simply declined.
      case "REQUEST_RESCHEDULE":
        return before.booking
          ? { ...before, updatedAt: at, move: { reason: body.reason } }
          : { ...before, updatedAt: at, dateResponse: { status: "RESCHEDULE", at, reason: body.reason } };
      // Replaces the pending move, now with windows for the other side to choose from.
      case "PROPOSE_MOVE":
        return { ...before, updatedAt: at, move: { reason: body.reason, windows: body.windows } };
      case "CONFIRM_MOVE": {
        const booking = windowAt(move?.windows, body.startsAt);
        // Needs a booking to move from and an offered window to move to. A move that has just a
        // reason has no windows, so it cannot be confirmed yet.
        if (!booking || !move || !before.booking) throw refused();
        return {
          ...rest,
          updatedAt: at,
          booking,
          lastMove: { from: before.booking, reason: move.reason, at },
        };
      }
    }
  };

  // Arguments are evaluated in order: access to the case is settled before the body is read.
  routes.put(`${INBOX}/:id/conclusion`, async (c) =>
    conclude(c, servicesCase(c), await bodyOf(c, warrantyConclusionInputSchema)),
  );
  routes.put(`${INBOX}/:id/work-plan`, async (c) =>
    plan(c, servicesCase(c), await bodyOf(c, warrantyWorkPlanInputSchema)),
  );
  routes.get(`${INBOX}/:id/work-plan/windows`, (c) => {
    const { from } = queryOf(c, warrantyWindowQuerySchema);
    // Hours from midnight UTC of the given day; 32 and 36 are 8 and 12 on the day after. For
    // 2027-01-11 this offers 08:00 to 11:00 and 12:00 to 15:00 on the 11th, and the same on the
    // 12th.
    const starts = [8, 12, 32, 36].map((hours) => Date.parse(`${from}T00:00:00Z`) + hours * HOUR);
    return c.json(
      starts.map((start): WarrantyWindow => {
        const [startsAt, endsAt] = [start, start + 3 * HOUR].map((time) => new Date(time).toISOString());
        return { startsAt: startsAt!, endsAt: endsAt! };
      }),
    );
  });

  const OWN = "/requests/:id/repeat-warranty";
  // A request without a case is answered too: `customersCase` accepts an undefined record.
  const own = (c: Context<Env>) => {
    const request = visibleRequest(world, c);
    const record = world.repeatRepairs.find(({ id }) => id === request.id);
    return c.json(customersCase(world, c.var.user, request, record));
  };
  routes.get(OWN, own);
  routes.put(OWN, async (c) => {
    const record = customers(c);
    // The body is awaited before `change` runs, so the version check and the write happen together
    // with nothing in between. The reply is the full case, which gives the client the raised
    // version for its next write.
    change(c, record, { decision: await bodyOf(c, repeatWarrantyInputSchema) });
    return own(c);
  });
  routes.put(`${OWN}/conclusion`, async (c) =>
    conclude(c, customers(c), await bodyOf(c, warrantyConclusionInputSchema)),
  );
  routes.put(`${OWN}/work-plan`, async (c) =>
    plan(c, customers(c), await bodyOf(c, warrantyWorkPlanInputSchema)),
  );
});
