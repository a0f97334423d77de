/*
 * Serves the follow-up visits to a machine: a dispatcher plans, moves or cancels them, and the
 * engineer assigned confirms and then reports. Reads pass through `shown`, which fits a record to
 * the person who looks. Writes find the visit, check the revision the client has seen and go
 * through `change`, which raises it. Checks skipped in a reported visit come back through
 * `openChecks`, and `prepared` puts them into a later visit.
 */
import { randomUUID } from "node:crypto";
import type { Context } from "hono";
import {
  type CarriedVisitCheck,
  followUpVisitChangeSchema,
  followUpVisitQuerySchema,
  followUpVisitReportSchema,
  followUpVisitSchema,
  visitReplySchema,
} from "@/model/requests/followUpBodies";
import { carryCheckKey, followUpNeedsReplacement, followUpPartKey } from "@/model/requests/followUpRules";
import type {
  FollowUpReplacement,
  FollowUpVisit,
  FollowUpVisitBoard,
  FollowUpWindow,
  OverdueVisitReply,
} from "@/model/requests/followUpVisits";
import { STATUS_META } from "@/model/requests/requestCodes";
import { AppError } from "@/model/server/errors";
import { addDaysIso } from "@/model/time/days";
import { bodyOf, checked, type Env, notFound, queryOf } from "../http";
import { SAMPLE_PICTURE } from "../pictures";
import { subsystem } from "../subsystem";
import type { World } from "../world";
import { isAway } from "./absences";
import { inWorkingBranch } from "./fleetCovers";
import { machineBranch } from "./fleetDay";
import type { RequestRecord } from "./requestRecords";
import { assertMay, canSee, companyRequest, may, visibleRequest } from "./requestRules";
import { knownPart, knownWarehouse } from "./stock";
import type { Person } from "./users";

/** A visit as the server keeps it: without what depends on who looks. */
type VisitRecord = Omit<
  FollowUpVisit,
  "engineer" | "replyRevision" | "reportRevision" | "edit" | "canReport" | "needsReplacement"
> & { engineerId: string; revision: number; endsAt: string };

const HOUR = 3_600_000;
/**
 * Negative hours give a time in the past.
 */
const hoursFromNow = (hours: number) => new Date(Date.now() + hours * HOUR).toISOString();

function sample({ requests, users }: World): VisitRecord[] {
  // Fields in `visit` win over the defaults because they are spread last. Without times of its
  // own, a sample lies 30 to 28 hours back.
  const visitOf = (title: string, by: string, visit: Partial<VisitRecord>): VisitRecord => {
    const { id: requestId, number } = requests.find((request) => request.title === title)!;
    const engineerId = users.find(({ email }) => email === by)!.id;
    const times = { startsAt: hoursFromNow(-30), endsAt: hoursFromNow(-28) };
    const common = { id: randomUUID(), requestId, number, engineerId, revision: 1, hasVisitStock: false };
    return { purpose: "", ...common, ...times, ...visit };
  };
  // The first visit is reported with its second check skipped, so `openChecks` offers that check
  // for a further trip. The second starts in 20 hours, but its reply was due two hours ago, so it
  // shows up among the overdue ones.
  return [
    visitOf("Заменить стартер мини-экскаватора", "engineer@service.example.com", {
      purpose: "Проверить стартер под нагрузкой",
      report: "Стартер крутит уверенно, крепление осмотреть не успел.",
      reply: { action: "CONFIRMED", at: hoursFromNow(-40) },
      handover: {
        photoIds: [],
        photos: [],
        checklist: [
          { label: "Напряжение при пуске", kind: "MEASUREMENT" },
          { label: "Крепление стартера", kind: "RESULT" },
        ],
        checkResults: [
          { status: "DONE", note: "В норме", measurement: "23,8 В" },
          { status: "SKIPPED", note: "Не было торцевого ключа" },
        ],
      },
    }),
    visitOf("Скрипит поворотная платформа", "engineer2@service.example.com", {
      purpose: "Смазать опору поворотной платформы",
      startsAt: hoursFromNow(20),
      endsAt: hoursFromNow(22),
      replyDueAt: hoursFromNow(-2),
      reply: null,
      hasVisitStock: true,
    }),
  ];
}

/**
 * A report closes a visit just as cancelling does; there is no separate status field.
 */
const isOpen = ({ report, cancelledAt }: VisitRecord) => !report && !cancelledAt;
/**
 * Compares ISO strings as text, which follows time only while both have the same UTC format.
 * Windows that merely touch do not overlap: 06:00 to 08:00 and 08:00 to 10:00 can stand side by
 * side.
 */
const overlaps = (a: FollowUpWindow, b: FollowUpWindow) => a.startsAt < b.endsAt && b.startsAt < a.endsAt;

/** What the request's visits have left open and no other has taken on. */
function openChecks(visits: readonly VisitRecord[]): CarriedVisitCheck[] {
  // Cancelled visits are left out, so the checks they had taken on become open again.
  const taken = new Set(
    visits
      .filter(({ cancelledAt }) => !cancelledAt)
      .flatMap(({ handover }) => handover?.carriedChecks ?? [])
      .map(carryCheckKey),
  );
  return visits
    .flatMap(({ id: visitId, report, handover }) =>
      (handover?.checkResults ?? []).flatMap((result, index) => {
        // Results belong to checklist items by position, so the two lists must keep the same
        // order.
        const item = handover?.checklist?.[index];
        // A skipped check is left open only once its visit has a report.
        if (result.status !== "SKIPPED" || !item || !report) return [];
        return [{ ...item, visitId, index, reason: result.note, report }];
      }),
    )
    .filter((check) => !taken.has(carryCheckKey(check)));
}

/** The further trips to a machine after a request's main works. */
export const visits = subsystem(sample, (routes, world) => {
  const now = () => new Date().toISOString();
  const ofRequest = (requestId: string) => world.visits.filter((visit) => visit.requestId === requestId);

  // `engineerId` and `revision` are taken out of the record and handed over only in the fields
  // meant for them. `replyRevision` and `edit` are absent, not false, when the viewer may not
  // reply or edit: spreading `false` adds nothing. Reporting requires the viewer's own confirmed
  // reply first.
  function shown(user: Person, visit: VisitRecord): FollowUpVisit {
    const { engineerId, revision, ...record } = visit;
    const isOwn = engineerId === user.id;
    const edits = may(user, "request:assign") && isOpen(visit);
    return {
      ...record,
      engineer: world.users.find(({ id }) => id === engineerId)?.fullName,
      ...(isOwn && isOpen(visit) && !visit.reply && { replyRevision: revision }),
      reportRevision: revision,
      canReport: isOwn && isOpen(visit) && visit.reply?.action === "CONFIRMED",
      ...(edits && { edit: { revision, engineerId } }),
      needsReplacement: isOpen(visit) && followUpNeedsReplacement(visit),
    };
  }

  function boardFor(user: Person, request: RequestRecord): FollowUpVisitBoard {
    const own = ofRequest(request.id);
    // Only open visits tie up parts; a reported or cancelled one no longer counts here.
    const planned = own.filter(isOpen).flatMap(({ plannedParts = [] }) => plannedParts);
    // Adds up one part over the request's open visits, matching rows by part key.
    const plannedOf = (part: Parameters<typeof followUpPartKey>[0]) =>
      planned
        .filter((row) => followUpPartKey(row) === followUpPartKey(part))
        .reduce((sum, { quantity }) => sum + quantity, 0);
    // Once the request has reached a terminal status, nobody gets the editing controls, and the
    // list of engineers stays empty.
    const editable = may(user, "request:assign") && !STATUS_META[request.status].terminal;
    return {
      editable,
      engineers: editable ? engineersOf(user).map(({ id, fullName }) => ({ id, name: fullName })) : [],
      visits: own.map((visit) => shown(user, visit)),
      openChecks: openChecks(own),
      photoOptions: request.photos
        .filter(({ kind }) => kind === "WORK")
        .map(({ id, url, caption }) => ({ id, url, ...(caption && { caption }) })),
      partOptions: reservedFor(request).map(({ quantity, ...part }) => {
        const plannedElsewhere = plannedOf(part);
        // With 5 reserved and 2 planned in open visits, 3 are available.
        return { ...part, available: quantity - plannedElsewhere, plannedElsewhere };
      }),
    };
  }

  /** What the stock holds for a request, of which a visit can take along. */
  const reservedFor = ({ id }: RequestRecord) =>
    world.requestStock.held
      .filter(({ requestId, visitId }) => requestId === id && !visitId)
      .map(({ partId, warehouseId, lotId, reserved }) => {
        const { name, unit } = knownPart(world, partId);
        const warehouse = knownWarehouse(world, warehouseId).name;
        return { partId, warehouseId, lotId, name, unit, warehouse, lot: null, quantity: reserved };
      });

  // Demo accounts are left out because they may change nothing and so could not reply or report.
  const engineersOf = ({ company }: Person) =>
    world.users.filter((user) => user.company === company && user.role === "ENGINEER" && !user.demo);

  // Searches among the visits of the request in the path only, so the id of another request's
  // visit gives "not found".
  const visitOf = (c: Context<Env>): VisitRecord => {
    const { id } = companyRequest(world, c);
    const found = ofRequest(id).find((visit) => visit.id === c.req.param("visitId"));
    if (!found) throw notFound("Выезд не найден");
    return found;
  };
  // Guards against overwriting a change the client has not seen. A body without a revision skips
  // the comparison.
  const assertSeen = (visit: VisitRecord, revision: number | undefined) => {
    if (revision !== undefined && revision !== visit.revision) {
      throw new AppError("STALE_VERSION", "Выезд изменили, пока вы его смотрели. Откройте его заново");
    }
  };
  // Changes the record in place, so references from `world.visits` stay valid. A field given as
  // undefined overwrites the old value, which moving a visit uses to clear the reply deadline.
  // Raising the revision makes later writes with the old number fail in `assertSeen`.
  const change = (visit: VisitRecord, fields: Partial<VisitRecord>) =>
    Object.assign(visit, fields, { revision: visit.revision + 1 });

  type Prepared = Pick<ReturnType<typeof followUpVisitSchema.parse>, "handover" | "plannedParts">;
  // Builds the handover and the parts afresh from the body, the request and the stock. The result
  // replaces the old handover as a whole, so whatever has to survive an edit must be brought over
  // here.
  function prepared(request: RequestRecord, { handover, plannedParts = [] }: Prepared, visit?: VisitRecord) {
    // Takes checks from the server's own open list and uses the body merely to choose among them,
    // so a check that is already taken or does not exist is ignored.
    const newly = openChecks(ofRequest(request.id)).filter((check) =>
      handover?.carryChecks?.some((other) => carryCheckKey(other) === carryCheckKey(check)),
    );
    // The visit's earlier carried checks already count as taken and cannot turn up in `newly`.
    // Without copying them from the old handover, an edit would lose them.
    const carriedChecks = [...(visit?.handover?.carriedChecks ?? []), ...newly];
    const photoIds = handover?.photoIds ?? [];
    return {
      handover: {
        note: handover?.note,
        photoIds,
        photos: request.photos
          .filter(({ id }) => photoIds.includes(id))
          .map(({ id, url, caption }) => ({ id, url, ...(caption && { caption }) })),
        checklist: [
          ...(handover?.checklist ?? []),
          ...carriedChecks.map(({ label, kind }) => ({ label, kind })),
        ],
        carriedChecks,
      },
      plannedParts: reservedFor(request).flatMap((part) => {
        // Goes by what the stock holds: a planned part that is not reserved for the request drops
        // out silently. The body supplies only the quantity; the name, unit and warehouse come
        // from the stock.
        const planned = plannedParts.find((row) => followUpPartKey(row) === followUpPartKey(part));
        return planned ? { ...part, quantity: planned.quantity } : [];
      }),
    };
  }

  routes.get("/field-visits/mine", (c) =>
    c.json(
      world.visits
        .filter((visit) => visit.engineerId === c.var.user.id && isOpen(visit))
        .map((visit) => shown(c.var.user, visit)),
    ),
  );

  routes.get("/field-visits/overdue", (c) => {
    const overdue = world.visits.flatMap((visit): OverdueVisitReply[] => {
      const { id, requestId, number, replyDueAt, reply } = visit;
      const request = world.requests.find((other) => other.id === requestId)!;
      // A visit without a reply deadline is never late. One whose deadline is this very moment
      // already is.
      const isLate = isOpen(visit) && !reply && !!replyDueAt && replyDueAt <= now();
      const branch = machineBranch(world, request.equipment.id);
      if (!isLate || !canSee(c.var.user, request) || !inWorkingBranch(world, c.var.user, branch)) return [];
      const { inventoryNumber, model } = request.equipment;
      const machine = { equipment: `${inventoryNumber} ${model}`, branch };
      return [{ id, requestId, number, replyDueAt, ...machine }];
    });
    return c.json(overdue);
  });

  const BASE = "/requests/:id/follow-up-visits";
  routes.get(BASE, (c) => c.json(boardFor(c.var.user, visibleRequest(world, c))));

  routes.get(`${BASE}/options`, (c) => {
    const { engineerId, from, minutes, visitId } = queryOf(c, followUpVisitQuerySchema);
    // Leaves out the visit being moved, so that its present window does not block itself.
    const taken = world.visits.filter(
      (visit) => visit.engineerId === engineerId && visit.id !== visitId && isOpen(visit),
    );
    const engineer = world.users.find(({ id }) => id === engineerId);
    // Offers three fixed starts a day, in UTC. With 120 minutes the windows are 06:00 to 08:00,
    // 10:00 to 12:00 and 13:00 to 15:00; an open visit from 07:00 to 09:00 removes the first.
    // Starts that have passed and those during an absence go too.
    const freeOn = (day: string) =>
      ["06:00", "10:00", "13:00"]
        .map((start): FollowUpWindow => {
          const startsAt = new Date(`${day}T${start}Z`);
          const endsAt = new Date(startsAt.getTime() + minutes * 60_000);
          return { startsAt: startsAt.toISOString(), endsAt: endsAt.toISOString() };
        })
        .filter(
          (window) =>
            window.startsAt > now() &&
            !taken.some((visit) => overlaps(visit, window)) &&
            !(engineer && isAway(world, engineer, window.startsAt)),
        );
    // The first day of a fortnight on which he is there and has time.
    const days = Array.from({ length: 14 }, (_, place) => freeOn(addDaysIso(from, place)));
    // Returns the windows of one day, not of the whole fortnight, and an empty list if no day has
    // any.
    return c.json(days.find((free) => free.length > 0) ?? []);
  });

  routes.get(`${BASE}/:visitId/replacements`, (c) => {
    const { engineerId, startsAt, endsAt } = visitOf(c);
    // Leaves out the present engineer and those away when the visit starts; the others are offered
    // the window unchanged.
    const candidates = engineersOf(c.var.user)
      .filter((engineer) => engineer.id !== engineerId && !isAway(world, engineer, startsAt))
      .map(({ id, fullName }): FollowUpReplacement => {
        return { engineerId: id, engineer: fullName, keepsWindow: true, startsAt, endsAt };
      });
    return c.json(candidates);
  });

  routes.post(BASE, async (c) => {
    assertMay(c.var.user, "request:assign");
    const request = companyRequest(world, c);
    const { handover, plannedParts, ...visit } = await bodyOf(c, followUpVisitSchema);
    // The server's own fields come after the spread, so values in the body cannot replace them.
    // The reply starts as null, which lets the engineer answer.
    world.visits.push({
      ...visit,
      ...prepared(request, { handover, plannedParts }),
      id: randomUUID(),
      requestId: request.id,
      number: request.number,
      revision: 1,
      reply: null,
      hasVisitStock: false,
    });
    return c.body(null, 204);
  });

  routes.patch(`${BASE}/:visitId`, async (c) => {
    assertMay(c.var.user, "request:assign");
    const request = companyRequest(world, c);
    const body = await bodyOf(c, followUpVisitChangeSchema);
    // Read after the body has arrived. From here to `change` nothing is awaited, so no other
    // request can slip in between the revision check and the write.
    const visit = visitOf(c);
    assertSeen(visit, body.revision);
    // New preparations leave the reply and the history alone, since the engineer has agreed to a
    // time that does not change.
    if (body.action === "PREPARE") {
      change(visit, prepared(request, body, visit));
      return c.body(null, 204);
    }
    // The old values are picked out before `change` overwrites them in the same object; the
    // history entry needs them as they were.
    const { startsAt, endsAt, replyDueAt, reply, engineerId, changes = [] } = visit;
    const engineer = world.users.find(({ id }) => id === engineerId)?.fullName ?? null;
    const { action, reason } = body;
    const past = {
      action,
      reason,
      startsAt,
      endsAt,
      engineer,
      at: now(),
      reply: reply ?? undefined,
      replyDueAt,
    };
    // Cancelling keeps the record and marks it, so the history stays on the board while `isOpen`
    // turns false.
    if (body.action === "CANCEL") {
      change(visit, { cancelledAt: now(), changes: [...changes, past] });
      return c.body(null, 204);
    }
    // Drops the fields that steer the request, so that they do not end up in the stored visit.
    const { handover, plannedParts, revision: _, action: __, reason: ___, ...moved } = body;
    // The deadline is cleared first and `moved` may set a new one; a move without a deadline thus
    // does not inherit the old one. The reply goes back to null because the engineer's consent was
    // to the earlier plan, and that reply lives on in `changes`.
    change(visit, {
      replyDueAt: undefined,
      ...moved,
      ...prepared(request, { handover, plannedParts }, visit),
      reply: null,
      changes: [...changes, past],
    });
    return c.body(null, 204);
  });

  // Goes by the assignment and not by the role, so a dispatcher cannot reply or report in the
  // engineer's place.
  const ownVisit = (c: Context<Env>) => {
    const visit = visitOf(c);
    if (visit.engineerId !== c.var.user.id)
      throw new AppError("FORBIDDEN", "Выезд назначен другому инженеру");
    return visit;
  };

  routes.put(`${BASE}/:visitId/reply`, async (c) => {
    const { revision, ...answer } = await bodyOf(c, visitReplySchema);
    const visit = ownVisit(c);
    assertSeen(visit, revision);
    // `at` comes last, so the server's clock decides when the reply was given.
    change(visit, { reply: { ...answer, at: now() } });
    return c.body(null, 204);
  });

  routes.put(`${BASE}/:visitId/report`, async (c) => {
    const isForm = c.req.header("Content-Type")?.startsWith("multipart/");
    // Accepts a form with pictures or plain JSON. With `all`, a repeated form field arrives as an
    // array but a single one as a bare value, hence the `[files].flat()` below.
    const { files = [], ...fields } = isForm ? await c.req.parseBody({ all: true }) : await c.req.json();
    const { report, revision, results } = checked(followUpVisitReportSchema, fields);
    const visit = ownVisit(c);
    assertSeen(visit, revision);
    const photos = [files].flat().filter((file) => file instanceof File);
    // `photoIndex` counts within the uploaded files: 0 is the first. A result with no index, or
    // with one past the end, is kept without a picture. The index itself is not stored; a new
    // photo id takes its place.
    const checkResults = results?.map(({ photoIndex, ...result }) => {
      const photo = photoIndex === undefined ? undefined : photos[photoIndex];
      if (!photo) return result;
      const photoId = randomUUID();
      world.photoFiles.set(photoId, photo);
      return { ...result, photoId };
    });
    // Saving the report closes the visit. The results keep the order in which they came, since
    // `openChecks` pairs them with the checklist by position. A visit without a handover keeps the
    // report text alone.
    change(visit, { report, ...(visit.handover && { handover: { ...visit.handover, checkResults } }) });
    return c.body(null, 204);
  });

  routes.get(`${BASE}/:visitId/photos/:photoId`, (c) => {
    visibleRequest(world, c);
    // An id with no uploaded file behind it gets the sample picture, so samples need no files of
    // their own.
    const file = world.photoFiles.get(c.req.param("photoId")) ?? SAMPLE_PICTURE;
    return new Response(file, { headers: { "Content-Type": file.type } });
  });
});
