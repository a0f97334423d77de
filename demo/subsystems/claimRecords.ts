/*
 * Builds claims and compensations, finds them for the side that calls, and turns a kept record
 * into what the filer reads. A new claim takes its fields from the repair request and its
 * machine's brand, which decides who receives it. Access goes by side: filedClaim and
 * readableClaim compare the filer's company, incomingClaim the recipient's. Values that depend on
 * the clock or on other fields are not stored but computed in shownClaim.
 */
import { randomUUID } from "node:crypto";
import type { Context } from "hono";
import type { z } from "zod";
import type { CompensationInput, claimDraftSchema } from "@/model/warranty/claimBodies";
import { CLAIM_LIMITS, type ClaimEventKind } from "@/model/warranty/claimCodes";
import type {
  ClaimCompensation,
  ClaimEvent,
  ClaimPrefill,
  ClaimRecipient,
  ClaimRouting,
  ManufacturerClaim,
} from "@/model/warranty/claimRecords";
import { claimNumber, compensationAmount } from "@/model/warranty/claimRules";
import { claimSendIssues } from "@/warranty/claimTexts";
import { addWorkingDays } from "@/warranty/unitRules";
import { type Env, notFound } from "../http";
import type { World } from "../world";
import { COMPANIES, type CompanyKey } from "./companies";
import type { RequestRecord } from "./requestRecords";
import { assertMay, changed } from "./requestRules";

/** A claim as the server keeps it: without what follows from the rest. */
export interface ClaimRecord extends Omit<ManufacturerClaim, "issues" | "overdue" | "compensationTotal"> {
  /** Who filed it. */
  company: CompanyKey;
  /** Who gets it on the platform. */
  recipient: CompanyKey | null;
}

/**
 * The form after the schema has parsed it, with its defaults filled in.
 */
type ClaimDraft = z.output<typeof claimDraftSchema>;

/** Makers by the brands of their machines. */
const MAKERS: Record<string, ClaimRecipient & { company: CompanyKey | null }> = {
  Горан: { name: COMPANIES.factory.name, email: null, inKalvor: true, company: "factory" },
  Ладвик: { name: "АО «Ладвик»", email: "claims@ladvik.example.com", inKalvor: false, company: null },
};

/**
 * Gives the first claim filed for the request, or undefined when there is none.
 */
export const claimOf = ({ claims }: World, { id }: RequestRecord) =>
  claims.find(({ requestId }) => requestId === id);

/** The maker's answer settles whether the repair is under warranty, also where it came before the report. */
export function followVerdict(world: World, request: RequestRecord): void {
  const claim = claimOf(world, request);
  // Does nothing until both the request's own claim data and a final answer exist, so it has to be
  // called after either of them appears.
  if (!request.claim || (claim?.status !== "ACCEPTED" && claim?.status !== "REJECTED")) return;
  const { status: verdict, events } = claim;
  // Takes the latest event of the verdict's kind, so an older answer of the same kind doesn't
  // supply the comment.
  const comment = events.findLast(({ kind }) => kind === verdict)?.text ?? null;
  changed(request, { claim: { ...request.claim, verdict, comment } });
}

/** Where a machine's owner would have his claim go. */
export function claimRouting({ equipment }: RequestRecord): ClaimRouting {
  // A brand without an entry gives NO_RECIPIENT and an empty name. A known maker who is not on the
  // platform gives NO_RECIPIENT as well, but with his name.
  const maker = MAKERS[equipment.manufacturer];
  return { status: maker?.inKalvor ? "READY" : "NO_RECIPIENT", recipientName: maker?.name ?? "" };
}

/** What a claim starts from. */
export function claimPrefill(request: RequestRecord): ClaimPrefill {
  const { equipment, claim, photos, client, company, description, equipmentHoursAtWork } = request;
  // Takes the company key off, since it serves only routing here. An unknown brand leaves an empty
  // name, which turns into a null manufacturer below.
  const { company: _, ...maker } = MAKERS[equipment.manufacturer] ?? { company: null, name: "" };
  return {
    brand: equipment.manufacturer,
    manufacturer: maker.name ? (maker as ClaimRecipient) : null,
    ownerName: client?.name ?? COMPANIES[company].name,
    description,
    demandAmount: null,
    photos: photos.map(({ id }) => ({ id })),
    fields: {
      equipment: { serialNumber: null, commissionedAt: null },
      failedPartNumber: claim?.failedPartNumber ?? null,
      failedPartBatch: claim?.failedPartBatch ?? null,
      engineHours: equipmentHoursAtWork,
    },
  };
}

/** What the form of a claim fills. */
export function draftFields({ equipment, claim, createdAt }: RequestRecord, draft: ClaimDraft) {
  // The form decides the serial number, commissioning date, hours, failed part and the maker's
  // name and address.
  const { manufacturerName, manufacturerEmail, equipmentSerial, commissionedAt, engineHours } = draft;
  const { ownerName, description, demand, demandAmount, photoIds, failedPartNumber, failedPartBatch } = draft;
  // These come from the request's machine and not from the form. The brand also settles inKalvor,
  // so typing another manufacturer's name doesn't change whether the maker counts as being on the
  // platform.
  const { manufacturer, model, kind, inventoryNumber } = equipment;
  return {
    ownerName,
    description,
    demand,
    demandAmount,
    photoIds,
    manufacturer: {
      name: manufacturerName,
      email: manufacturerEmail,
      inKalvor: !!MAKERS[manufacturer]?.inKalvor,
    },
    fields: {
      equipment: {
        manufacturer,
        model,
        kind,
        inventoryNumber,
        serialNumber: equipmentSerial,
        commissionedAt,
        warrantyUntil: null,
      },
      failedAt: createdAt,
      engineHours,
      failedUnit: claim?.failedUnit ?? null,
      failedPartNumber,
      failedPartSerial: claim?.failedPartSerial ?? null,
      failedPartBatch,
      failureCause: claim?.failureCause ?? null,
    },
  };
}

/** A draft with what its form holds, or else with what the form would start from. */
export function newClaim(request: RequestRecord, sequence: number, draft?: ClaimDraft): ClaimRecord {
  // The prefill nests its fields and holds photos as objects, while a draft is flat and holds
  // photo ids, so it is taken apart here and put together again below. When a draft is given, only
  // the manufacturer is still used from it.
  const { manufacturer, fields, photos, ...prefill } = claimPrefill(request);
  const { equipment, ...failure } = fields;
  // A maker on the platform gets no invite token; anyone else, an unknown one included, gets a
  // random one. A null recipient matches no company, so such a claim is not found through
  // incomingClaim.
  return {
    id: randomUUID(),
    number: claimNumber(sequence),
    requestId: request.id,
    status: "DRAFT",
    assessment: false,
    owner: { companyName: COMPANIES[request.company].name },
    sentAt: null,
    deadlineAt: null,
    events: [],
    compensations: [],
    shipment: null,
    partRequested: false,
    inviteToken: manufacturer?.inKalvor ? null : randomUUID(),
    commercialWork: null,
    company: request.company,
    recipient: MAKERS[request.equipment.manufacturer]?.company ?? null,
    ...draftFields(
      request,
      draft ?? {
        ...prefill,
        ...failure,
        manufacturerName: manufacturer?.name ?? "",
        manufacturerEmail: manufacturer?.email ?? null,
        demand: "REPLACEMENT",
        photoIds: photos.map(({ id }) => id),
        equipmentSerial: equipment.serialNumber,
        commissionedAt: equipment.commissionedAt,
      },
    ),
  };
}

/** The claim as its filer reads it. */
export function shownClaim(record: ClaimRecord): ManufacturerClaim {
  // Removes what only the server should hold; the rest is passed on as it is.
  const { company: _, recipient: _recipient, commercialDecisionVersion: _version, ...claim } = record;
  const { manufacturer, deadlineAt, status, compensations } = claim;
  // Lifts two values of the nested manufacturer to the top level, where the check for sending
  // expects them.
  const draft = { ...claim, inKalvor: manufacturer.inKalvor, manufacturerEmail: manufacturer.email };
  // Issues are worked out for drafts alone, and only a sent claim with a passed deadline is
  // overdue. An amount that is null adds 0, so 20,000, null and 1,500 total 21,500.
  return {
    ...claim,
    issues: status === "DRAFT" ? claimSendIssues(claim.fields, draft) : [],
    overdue: status === "SENT" && deadlineAt !== null && Date.parse(deadlineAt) < Date.now(),
    compensationTotal: compensations.reduce((sum, one) => sum + (compensationAmount(one) ?? 0), 0),
  };
}

/** The claim that the call names, for a step of who filed it. */
export function filedClaim(world: World, c: Context<Env>): ClaimRecord {
  // Demands claim:write here and claim:read in the call below, so a step needs both.
  assertMay(c.var.user, "claim:write");
  return readableClaim(world, c);
}

/** The claim that the call names, for who filed it and may only read. */
export function readableClaim(world: World, c: Context<Env>): ClaimRecord {
  assertMay(c.var.user, "claim:read");
  const claim = world.claims.find(({ id }) => id === c.req.param("id"));
  // A missing claim and one of another company answer alike, so the caller can't tell which ids
  // exist.
  if (claim?.company !== c.var.user.company) throw notFound("Рекламация не найдена");
  return claim;
}

/** The claim that the call names, for who got it: for a step of his, unless he only reads. */
export function incomingClaim(
  world: World,
  c: Context<Env>,
  permission: "claim:decide" | "claim:read" = "claim:decide",
): ClaimRecord {
  assertMay(c.var.user, permission);
  const claim = world.claims.find(({ id }) => id === c.req.param("id"));
  // A draft stays hidden from its recipient until it is sent, with the same answer as for an
  // unknown id.
  if (claim?.recipient !== c.var.user.company || claim.status === "DRAFT")
    throw notFound("Рекламация не найдена");
  return claim;
}

/** Writes the claim's history; a paper can be opened from there. */
export function addEvent(
  { claimPapers }: World,
  claim: ClaimRecord,
  kind: ClaimEventKind,
  { file, text = null, ...more }: { file?: File; text?: string | null } & Partial<ClaimEvent> = {},
): ClaimEvent {
  const document = file ? { name: file.name, mime: file.type } : null;
  // Extra fields come last and replace the defaults, for example createdAt for an event that lies
  // in the past.
  const event = { id: randomUUID(), kind, text, createdAt: new Date().toISOString(), document, ...more };
  // The event itself carries just the name and type; the file waits under the event's final id,
  // which paperAnswer later looks up.
  if (file) claimPapers.set(event.id, file);
  claim.events.push(event);
  return event;
}

/** The paper that came along with an event. */
export function paperAnswer({ claimPapers }: World, eventId: string): Response {
  // Checks nothing about the caller, so the route has to establish first that the event belongs to
  // a claim he may see.
  const paper = claimPapers.get(eventId);
  if (!paper) throw notFound("Документ не найден");
  // The file's own type becomes the content type of the response.
  return new Response(paper);
}

/** The recipient's time begins anew. */
export function answerDue(from = new Date()): string {
  // Counts working days by the Moscow calendar, from now unless another start is given.
  return addWorkingDays(from, CLAIM_LIMITS.RESPONSE_WORKING_DAYS, "Europe/Moscow").toISOString();
}

/**
 * Starts a compensation with nothing received, in the shape that later receipts add to.
 */
export function newCompensation(granted: CompensationInput): ClaimCompensation {
  const { kind, quantity = null, hours, amount } = granted;
  // The kind picks the measure: a PART counts pieces, MONEY the amount, LABOR hours. A grant of 2
  // parts thus starts with 2 agreed and 2 remaining. Where the picked value is null, receipts are
  // recorded but the compensation is never marked complete.
  const agreed = { PART: quantity, MONEY: amount, LABOR: hours }[kind];
  return {
    id: randomUUID(),
    ...granted,
    quantity,
    amount: compensationAmount(granted),
    received: null,
    fulfilment: {
      agreed,
      received: 0,
      remaining: agreed,
      dueOn: null,
      overdue: false,
      complete: false,
      canEscalate: false,
      escalatedAt: null,
      promises: [],
      records: [],
    },
    shipments: [],
  };
}
