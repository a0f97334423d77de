/*
 * Builds claims from commercial repairs, where the customer pays and the maker is asked whether
 * the work falls under warranty. The chosen works and parts are copied into the claim as a
 * snapshot, so later edits to the request don't alter it. reconciliationOf then compares that
 * copy, or a later review, with the rows as they are now. Versions are hashes of content, so equal
 * content gives an equal version without a counter being kept.
 */
import { createHash } from "node:crypto";
import type {
  CommercialActReview,
  CommercialWarrantyInput,
  CommercialWarrantyMarkRecord,
  CommercialWarrantyRow,
  CommercialWarrantySnapshot,
} from "@/model/warranty/commercialBodies";
import type { CommercialActReconciliation } from "@/model/warranty/commercialRecords";
import {
  type CommercialMatchIssue,
  type CommercialRowChange,
  sameCommercialRow,
} from "@/model/warranty/commercialWarranty";
import type { World } from "../world";
import { type ClaimRecord, claimRouting, newClaim } from "./claimRecords";
import type { RequestRecord } from "./requestRecords";

/** What the server keeps of a commercial request besides its claim. */
export interface CommercialPart {
  mark: CommercialWarrantyMarkRecord | null;
  /** Of the claim's draft. */
  claimVersion: string | null;
  actReview: CommercialActReview | null;
}

/**
 * The hash covers the JSON text, so the order of keys and rows matters: the same rows in another
 * order give another version.
 */
export const versionOf = (value: unknown): string =>
  createHash("sha256").update(JSON.stringify(value)).digest("hex");

/** The works and parts that the customer pays for. */
export function commercialRows({ workTypes, parts, act }: RequestRecord): CommercialWarrantyRow[] {
  // The state is the same for all rows: with an act they are all in it, without one they all still
  // have to be included.
  const state = act ? "IN_ACT" : "TO_BE_INCLUDED";
  return [
    ...workTypes.map(
      ({ id, name }): CommercialWarrantyRow => ({
        id,
        kind: "WORK",
        title: name,
        quantity: null,
        unit: null,
        act: state,
      }),
    ),
    ...parts.map(
      ({ id, name, quantity, unit }): CommercialWarrantyRow => ({
        id,
        kind: "PART",
        title: name,
        quantity,
        unit,
        act: state,
      }),
    ),
  ];
}

const serialOf = ({ equipment }: World, request: RequestRecord) =>
  equipment.find(({ id }) => id === request.equipment.id)?.serialNumber ?? null;

/** Why nobody can get the claim. */
export function matchIssue(world: World, request: RequestRecord): CommercialMatchIssue | null {
  // The maker is checked first, so a request that lacks both reports NO_MANUFACTURER. An empty
  // serial number counts as missing, just like null.
  if (claimRouting(request).status !== "READY") return "NO_MANUFACTURER";
  return serialOf(world, request) ? null : "NO_SERIAL";
}

type Extracted = Omit<CommercialWarrantyInput, "sourceVersion" | "claimVersion">;

/** What the draft takes over from its form. The rows stay as they are now, whatever becomes of the request. */
function extractedFields(request: RequestRecord, claim: ClaimRecord, input: Extracted) {
  // What remains after the three named fields describes the failure. It goes into both the
  // snapshot and the claim's own fields.
  const { rowIds, photoIds, description, ...failure } = input;
  const rows = commercialRows(request);
  // The source version covers all current rows, not just the chosen ones, so a change to a row
  // left out also changes it. The chosen rows follow the order of the given ids, and an id that
  // matches no row is skipped.
  const commercialWork: CommercialWarrantySnapshot = {
    ...failure,
    sourceVersion: versionOf(rows),
    requestNumber: request.number,
    actNumber: request.act?.number ?? null,
    completedAt: request.completedAt ?? new Date().toISOString(),
    rows: rowIds.flatMap((id) => rows.find((row) => row.id === id) ?? []),
  };
  return { description, photoIds, commercialWork, fields: { ...claim.fields, ...failure } };
}

/**
 * Changes the given record in place, so whoever holds it sees the new draft.
 */
export const fillExtracted = (request: RequestRecord, claim: ClaimRecord, input: Extracted): void =>
  void Object.assign(claim, extractedFields(request, claim, input));

/** A claim that asks whether the works are under warranty, and for no money. */
export function commercialClaim(
  world: World,
  request: RequestRecord,
  sequence: number,
  input: Extracted,
): ClaimRecord {
  const claim = newClaim(request, sequence);
  // Must come before extractedFields, which copies the claim's fields; a serial number set
  // afterwards would be missing from the returned record.
  claim.fields.equipment = { ...claim.fields.equipment, serialNumber: serialOf(world, request) };
  return {
    ...claim,
    demand: "ASSESSMENT",
    commercialDecisions: [],
    commercialDecisionVersion: new Date().toISOString(),
    ...extractedFields(request, claim, input),
  };
}

const changeOf = (
  before: CommercialWarrantyRow,
  now: CommercialWarrantyRow | undefined,
): CommercialRowChange | null => {
  // The order sets the priority: a row that is gone or has different content is reported as such,
  // and its act state is compared only when the content is equal. A row that went from
  // TO_BE_INCLUDED to IN_ACT gives ADDED_TO_ACT.
  if (!now) return "REMOVED";
  if (!sameCommercialRow(before, now)) return "CHANGED";
  if (before.act === now.act) return null;
  return now.act === "IN_ACT" ? "ADDED_TO_ACT" : "REMOVED_FROM_ACT";
};

/** What has changed since the claim was made, or since the service last compared. */
export function reconciliationOf(
  request: RequestRecord,
  claim: ClaimRecord | undefined,
  review: CommercialActReview | null,
): CommercialActReconciliation | null {
  // A review, once made, replaces the snapshot as the point of comparison, so differences already
  // seen are not reported again.
  const known = review ?? claim?.commercialWork;
  // A claim that hasn't been sent, or that has nothing to compare with, gives null.
  if (!claim?.sentAt || !known) return null;
  const current = request.act?.number ?? null;
  const now = commercialRows(request);
  // Goes through the known rows and looks each up by id, so rows without a change leave no entry.
  const rows = known.rows.flatMap((row) => {
    const change = changeOf(
      row,
      now.find(({ id }) => id === row.id),
    );
    return change ? [{ id: row.id, title: row.title, change }] : [];
  });
  const actChanged = known.actNumber !== current;
  // An act number that went from null to a value is enough for a result, even with no row changed.
  // When neither differs, there is nothing to reconcile.
  if (!actChanged && rows.length === 0) return null;
  const changes = { actChanged, before: known.actNumber, current, rows };
  // The version is the hash of the differences themselves, so it stays the same between calls
  // until one of them changes.
  return { version: versionOf(changes), ...changes };
}
