/*
 * Handles the shipment attached to a claim: sending the failed unit, its receipt, the inspection
 * and expertise, and its return to the service. The service works through the manufacturer-claims
 * routes and the factory through incoming-claims, and both change the same shipment object in
 * place. An inspection starts when the factory receives a shipment with a known removed unit, and
 * the review steps of both sides require one. returnProgress tells whose turn it is on the way
 * back: SHIP, RECEIVE, then RECEIVED, or DISPUTE and CONFIRM when something is wrong. Review steps
 * carry the version the user saw, and a change moves it on.
 */
import { randomUUID } from "node:crypto";
import type { Context } from "hono";
import type { z } from "zod";
import { AppError } from "@/model/server/errors";
import { type ReturnStage, SHIPMENT_RETURN_WORKING_DAYS } from "@/model/warranty/claimCodes";
import type { ClaimShipment, ManufacturerClaim, ShipmentInspection } from "@/model/warranty/claimRecords";
import { warrantyVisitSerialKey } from "@/model/warranty/machineKeys";
import {
  claimFactoryReceiptSchema,
  claimReceivedSchema,
  claimShipmentSchema,
  shipmentFactoryReviewSchema,
  shipmentResponseSchema,
} from "@/model/warranty/unitBodies";
import { addWorkingDays } from "@/warranty/unitRules";
import { bodyOf, checked, type Env, notFound } from "../http";
import { subsystem } from "../subsystem";
import type { World } from "../world";
import {
  addEvent,
  type ClaimRecord,
  claimOf,
  filedClaim,
  incomingClaim,
  readableClaim,
  shownClaim,
} from "./claimRecords";
import { photoAnswer } from "./photos";
import { assertMay, assertVersion, visibleRequest } from "./requestRules";

const now = () => new Date().toISOString();

/**
 * Gives the shipment a version later than the last one, even when two changes fall in the same
 * millisecond: if the version ends in .500Z and the clock also reads .500, the new one ends in
 * .501Z. Without the added millisecond a stale screen could pass the version check.
 */
function touch(shipment: ClaimShipment): void {
  shipment.version = new Date(Math.max(Date.now(), Date.parse(shipment.version) + 1)).toISOString();
}

/**
 * Returns the stored object itself, so callers change the claim through it. Without a version the
 * staleness check is skipped, which is how the service's own receipt route uses it.
 */
function shipmentOf({ shipment }: ClaimRecord, version?: string): ClaimShipment {
  if (!shipment) throw notFound("Отправки нет");
  if (version !== undefined && version !== shipment.version)
    throw new AppError("STALE_VERSION", "Отправку изменили, пока вы её смотрели. Обновите экран");
  return shipment;
}

/** A step comes as JSON, or as a form when a file goes along. */
async function stepOf(c: Context<Env>) {
  if (!c.req.header("Content-Type")?.startsWith("multipart/"))
    return { body: await c.req.json(), file: undefined };
  // The file is taken out so that the schema sees only the text fields. A file field that holds a
  // plain string counts as no file.
  const { file, ...body } = await c.req.parseBody();
  return { body, file: file instanceof File ? file : undefined };
}

/**
 * Starts a stage with a fresh object, which also clears the overdue and reminded marks, so a new
 * stage can be reminded about once more.
 */
function setStage(shipment: ClaimShipment, stage: ReturnStage, dueOn?: string): void {
  // Only SHIP and RECEIVE wait for a parcel and have a standard term. The other stages get a null
  // due date unless one is passed in, and a passed date wins over the term.
  const days = stage === "SHIP" || stage === "RECEIVE" ? SHIPMENT_RETURN_WORKING_DAYS[stage] : null;
  const due = days && addWorkingDays(new Date(), days, "Europe/Moscow").toISOString().slice(0, 10);
  shipment.returnProgress = { stage, dueOn: dueOn ?? due ?? null, overdue: false, reminded: false };
}

type Disposition = NonNullable<ShipmentInspection["disposition"]>;

/**
 * Hands back the live object, so callers can write the receipt or the dispute straight into it.
 */
function returnOf({ disposition }: ShipmentInspection): NonNullable<Disposition["returned"]> {
  if (!disposition?.returned) throw new AppError("INVALID_TRANSITION", "Узел ещё не отправлен обратно");
  return disposition.returned;
}

/**
 * Allows one reminder per stage, and only while that stage is current. The service uses it for
 * SHIP, when the factory has yet to send the unit, and the factory for RECEIVE, when the service
 * has yet to confirm.
 */
function remind(shipment: ClaimShipment, stage: "SHIP" | "RECEIVE"): void {
  const { returnProgress, inspection } = shipment;
  if (returnProgress?.stage !== stage || returnProgress.reminded || !inspection?.disposition)
    throw new AppError("INVALID_TRANSITION", "Напомнить сейчас нельзя");
  returnProgress.reminded = true;
  inspection.disposition.remindedStage = stage;
}

/** The failed unit's way to the maker, its examination there, and its way back. */
export const claimUnits = subsystem(
  () => ({}),
  (routes, world) => {
    // Stores the files in the world under random ids and returns the ids in the same order.
    const keep = (photos: File[]) =>
      photos.map((photo) => {
        const id = randomUUID();
        world.photoFiles.set(id, photo);
        return id;
      });
    const photosOf = ({ files }: Record<string, unknown>) =>
      keep([files].flat().filter((file): file is File => file instanceof File));

    routes.get("/requests/:id/replacement-return", (c) => {
      assertMay(c.var.user, "claim:write");
      const claim = claimOf(world, visibleRequest(world, c));
      // A claim takes units once it has been sent and until its shipment is received. In other
      // cases the answer is a null claim, not an error.
      const takesUnits =
        claim && !["DRAFT", "WITHDRAWN"].includes(claim.status) && !claim.shipment?.receivedAt;
      return c.json({ claim: takesUnits ? shownClaim(claim) : null } satisfies {
        claim: ManufacturerClaim | null;
      });
    });

    // Creates the shipment, or amends it for as long as the maker has not received it.
    routes.post("/manufacturer-claims/:id/shipment", async (c) => {
      const claim = filedClaim(world, c);
      const form = await c.req.parseBody({ all: true });
      const { unitIndex, unitVersion, ...sent } = checked(claimShipmentSchema, form);
      if (claim.shipment?.receivedAt)
        throw new AppError("INVALID_TRANSITION", "Производитель уже получил деталь");
      const request = world.requests.find(({ id }) => id === claim.requestId)!;
      assertVersion(request, unitVersion);
      // An index means something only against the list the user saw, which is why the request's
      // version is checked first.
      const unit = unitIndex === undefined ? undefined : request.replacedUnits?.[unitIndex];
      const { shipment } = claim;
      // Later spreads win: defaults, then the stored shipment, then the newly sent fields. A
      // removed unit chosen earlier therefore survives a call that names none. Photos are added to
      // the old ones: two stored, one of the unit and one uploaded make four.
      claim.shipment = {
        receivedAt: null,
        receivedNote: null,
        inspection: null,
        returnProgress: null,
        removedUnit: null,
        version: now(),
        ...shipment,
        ...sent,
        ...(unit && { removedUnit: { name: unit.removed, serial: unit.removedSerial || null } }),
        photoIds: [
          ...(shipment?.photoIds ?? []),
          ...(unit?.photoId ? [unit.photoId] : []),
          ...photosOf(form),
        ],
      };
      // Needed on an amendment, because spreading the stored shipment has put its old version back
      // over the fresh one.
      touch(claim.shipment);
      return c.json(shownClaim(claim));
    });

    // Shared by both receipt routes. Receipt happens once, and from then on the shipment route
    // refuses further changes.
    const receive = (claim: ClaimRecord, receivedNote: string | null, version?: string): ClaimShipment => {
      const shipment = shipmentOf(claim, version);
      if (shipment.receivedAt) throw new AppError("INVALID_TRANSITION", "Деталь уже получена");
      Object.assign(shipment, { receivedAt: now(), receivedNote });
      touch(shipment);
      return shipment;
    };

    routes.post("/manufacturer-claims/:id/shipment/received", async (c) => {
      const claim = filedClaim(world, c);
      // The service notes the arrival itself. No inspection is created here, so review steps on
      // such a shipment are refused.
      receive(claim, (await bodyOf(c, claimReceivedSchema)).note);
      return c.json(shownClaim(claim));
    });

    routes.post("/incoming-claims/:id/shipment/received", async (c) => {
      const claim = incomingClaim(world, c);
      const { files, ...body } = c.req.header("Content-Type")?.startsWith("multipart/")
        ? await c.req.parseBody({ all: true })
        : { files: [], ...(await c.req.json()) };
      const { note, shipmentVersion, serial, condition } = checked(claimFactoryReceiptSchema, body);
      // Runs before any photo is stored, so a stale version or a second receipt leaves no files
      // behind. It also moves the version; nothing is awaited afterwards, so the inspection goes
      // out under that same version.
      const shipment = receive(claim, note, shipmentVersion);
      const { removedUnit } = shipment;
      if (removedUnit) {
        // With no serial on record there is nothing to contradict, so mismatch is false. Otherwise
        // both serials are compared by their keys, and a serial the factory left out is compared
        // as an empty one.
        const mismatch =
          !!removedUnit.serial &&
          warrantyVisitSerialKey(removedUnit.serial) !== warrantyVisitSerialKey(serial ?? "");
        const photoIds = photosOf({ files });
        shipment.inspection = { serial, condition: condition ?? "", mismatch, photoIds };
        // The people offered for the expertise are the users of the company the claim is addressed
        // to.
        shipment.experts = world.users
          .filter(({ company }) => company === claim.recipient)
          .map(({ id, fullName }) => ({ id, name: fullName }));
      }
      return c.json(shownClaim(claim));
    });

    for (const side of ["manufacturer-claims", "incoming-claims"]) {
      routes.get(`/${side}/:id/shipment/photos/:photoId`, (c) => {
        // Called for the check alone; the claim it finds is not used.
        if (side === "manufacturer-claims") readableClaim(world, c);
        else incomingClaim(world, c, "claim:read");
        return photoAnswer(world, c.req.param("photoId"));
      });
    }

    routes.post("/manufacturer-claims/:id/shipment/review", async (c) => {
      const claim = filedClaim(world, c);
      const { body, file } = await stepOf(c);
      const step = checked(shipmentResponseSchema, body);
      const shipment = shipmentOf(claim, step.version);
      const inspection = inspectionOf(shipment);
      // A step without an action is the service's plain answer about the inspection. The event's
      // id is kept with it, so the answer leads back to its event and file.
      if (!("action" in step)) {
        const { id: eventId } = addEvent(world, claim, "SHIPMENT_RESPONSE", { text: step.text, file });
        inspection.response = { text: step.text, at: now(), eventId };
      } else if (step.action === "CONFIRM_RETURN") {
        returnOf(inspection).receivedAt = now();
        setStage(shipment, "RECEIVED");
      } else if (step.action === "DISPUTE_RETURN") {
        const { kind, text } = step;
        const { id: eventId } = addEvent(world, claim, "SHIPMENT_RESPONSE", { text, file });
        // Anything other than PNG is recorded as JPEG, also when no file came.
        const mime = file?.type === "image/png" ? "image/png" : "image/jpeg";
        returnOf(inspection).issue = { kind, text, at: now(), eventId, mime };
        setStage(shipment, "DISPUTE");
      } else remind(shipment, "SHIP");
      // Reached only if the step went through, so a refused step leaves the version valid for
      // another try.
      touch(shipment);
      return c.json(shownClaim(claim));
    });

    routes.post("/incoming-claims/:id/shipment/review", async (c) => {
      const claim = incomingClaim(world, c);
      const { body, file } = await stepOf(c);
      const step = checked(shipmentFactoryReviewSchema, body);
      const shipment = shipmentOf(claim, step.version);
      // The step throws when it does not fit the current state, and then the version below is not
      // moved.
      review(world, claim, shipment, step, file);
      touch(shipment);
      return c.json(shownClaim(claim));
    });
  },
);

/**
 * An inspection exists only after the factory has received a known unit, so this keeps earlier
 * review steps out.
 */
function inspectionOf({ inspection }: ClaimShipment): ShipmentInspection {
  if (!inspection) throw new AppError("INVALID_TRANSITION", "Узел ещё не осмотрен");
  return inspection;
}

/** A step of the factory. */
function review(
  world: World,
  claim: ClaimRecord,
  shipment: ClaimShipment,
  step: z.output<typeof shipmentFactoryReviewSchema>,
  file: File | undefined,
): void {
  const inspection = inspectionOf(shipment);
  const { expertise } = inspection;
  switch (step.action) {
    case "RESOLVE":
      // Records how the dispute over the serial ended. The mismatch mark itself stays as it was.
      inspection.resolution = { accepted: step.accepted, text: step.text, at: now() };
      return;
    case "ASSIGN": {
      const assignee = world.users.find(({ id }) => id === step.assigneeId);
      if (!assignee) throw notFound("Сотрудник не найден");
      // On reassignment the previous name and due date move to the history, stamped with the
      // moment of the change. The first assignment leaves the history empty.
      const replaced = expertise && {
        assigneeName: expertise.assigneeName,
        dueOn: expertise.dueOn,
        at: now(),
      };
      // A new object and not an update: a conclusion published by the previous assignee does not
      // carry over.
      inspection.expertise = {
        assigneeId: assignee.id,
        assigneeName: assignee.fullName,
        dueOn: step.dueOn,
        assignmentHistory: [...(expertise?.assignmentHistory ?? []), ...(replaced ? [replaced] : [])],
      };
      return;
    }
    case "PUBLISH":
      if (!expertise) throw new AppError("INVALID_TRANSITION", "Экспертиза не назначена");
      // Written into the existing expertise, so assignee, due date and history stay.
      Object.assign(expertise, { conclusion: step.text, publishedAt: now() });
      addEvent(world, claim, "SHIPMENT_EXPERTISE", { text: step.text, file });
      return;
    case "DISPOSITION": {
      const { decision, text, sendBy } = step;
      // A new decision replaces the old one whole, including any return parcel and reminder
      // recorded under it.
      inspection.disposition = { decision, text, at: now(), ...(sendBy && { sendBy }) };
      // Only RETURN starts the way back, with sendBy as the due date if given and the standard
      // term if not. Other decisions end the tracking.
      if (decision === "RETURN") setStage(shipment, "SHIP", sendBy);
      else shipment.returnProgress = null;
      return;
    }
    case "RETURN_SHIP": {
      const { carrier, trackNumber, receiveBy } = step;
      // The parcel's data lives inside the disposition, so a decision to return must come first.
      if (inspection.disposition?.decision !== "RETURN")
        throw new AppError("INVALID_TRANSITION", "Возврат не решён");
      inspection.disposition.returned = {
        carrier,
        trackNumber,
        shippedAt: now(),
        ...(receiveBy && { receiveBy }),
      };
      setStage(shipment, "RECEIVE", receiveBy);
      return;
    }
    case "REMIND_RETURN":
      remind(shipment, "RECEIVE");
      return;
    case "RESOLVE_RETURN": {
      // The dispute stays on record and gets its answer beside it. The stage then becomes CONFIRM,
      // which has no due date, and the service's CONFIRM_RETURN can close it as RECEIVED.
      const { issue } = returnOf(inspection);
      if (!issue) throw new AppError("INVALID_TRANSITION", "Расхождения нет");
      issue.answer = { text: step.text, at: now() };
      setStage(shipment, "CONFIRM");
    }
  }
}
