/*
 * Drives the commercial warranty routes as an engineer, a dispatcher and the factory would,
 * through signed-in callers of one demo world. Each test works on its own sample repair, found by
 * title, so a claim made from one leaves the other two alone. A test first reads the data with its
 * version, then sends that version back with a change, and checks both the answer and what a
 * repeated or outdated body gets.
 */
import { expect, test } from "vitest";
import {
  commercialActReviewSchema,
  commercialWarrantyMarkSchema,
  commercialWarrantySnapshotSchema,
} from "@/model/warranty/commercialBodies";
import { fits, freshDemo, type UserCalls } from "../freshDemo";
import { COMMERCIAL_REPAIRS } from "./commercialSample";

const demo = freshDemo();

/**
 * Takes the first hit of the search, so the title must lead to the wanted repair among those the
 * caller can see. With no hit, reading the id throws before any route under test is called.
 */
async function repairOf(call: UserCalls, { title }: { title: string }) {
  const { items } = (await call(`/requests?search=${encodeURIComponent(title)}`)).content;
  return `/requests/${items[0].id}/commercial-warranty`;
}

test("an engineer's mark names a photo by its upload, and arrives once", async () => {
  const engineer = await demo.signIn("engineer2@service.example.com");
  const path = `${await repairOf(engineer, COMMERCIAL_REPAIRS.bucket)}/field`;
  const form = new FormData();
  form.append("file", new File(["a"], "a.jpg", { type: "image/jpeg" }));
  // Photos hang on the request itself, so both last segments are swapped:
  // /requests/7/commercial-warranty/field becomes /requests/7/photos.
  const photos = path.replace("commercial-warranty/field", "photos");
  await engineer(photos, { body: form, headers: { "Idempotency-Key": "local-0001" } });
  const { version, rows, photos: known } = (await engineer(path)).content;
  expect(known).toEqual([{ id: expect.anything(), uploadKey: "local-0001" }]);

  // The list of photo ids stays empty so that the upload key alone has to find the photo.
  const mark = {
    version,
    rowIds: [rows[0].id],
    photoIds: [],
    photoUploadKeys: ["local-0001"],
    submissionId: "warranty-1-abc",
    description: "Задир на штоке под уплотнением",
  };
  const { content: first } = await engineer(path, { body: mark });
  expect(fits(commercialWarrantyMarkSchema, first)).toMatchObject({
    rows: [rows[0]],
    photoIds: [known[0].id],
  });
  // The answer is compared whole, with its time of marking, so a second mark made in place of the
  // stored one would show here.
  expect((await engineer(path, { body: mark })).content).toEqual(first);
  // A new submissionId gets past the check for repeats, and only then is the version compared.
  const other = { ...mark, submissionId: "warranty-2-abc", version: "0".repeat(64) };
  expect((await engineer(path, { body: other })).code).toBe("STALE_VERSION");
});

test("a marked repair becomes a claim to the factory", async () => {
  const service = await demo.signIn("dispatcher@service.example.com");
  const path = await repairOf(service, COMMERCIAL_REPAIRS.stick);
  const { sourceVersion, claimVersion, mark, maker, claim: none } = (await service(path)).content;
  expect({ maker, none }).toMatchObject({ maker: { name: expect.anything() }, none: null });
  const draft = {
    sourceVersion,
    claimVersion,
    rowIds: mark.rows.map(({ id }: { id: string }) => id),
    photoIds: mark.photoIds,
    description: mark.description,
    failedUnit: "Гидроцилиндр рукояти",
    failureCause: "MANUFACTURING_DEFECT",
    engineHours: 6420,
  };
  const { claim } = (await service(path, { body: draft })).content;
  expect(claim).toMatchObject({ status: "DRAFT", issues: [], demand: "ASSESSMENT" });
  fits(commercialWarrantySnapshotSchema, claim.commercialWork);
  // The rows are the same, but the first draft has given the claim a version while this body still
  // carries the null read before it. This has to run before the claim is sent, because a sent
  // claim is refused with another code.
  expect((await service(path, { body: draft })).code).toBe("STALE_VERSION");
  await service(`/manufacturer-claims/${claim.id}/sent`, { method: "POST" });
  const factory = await demo.signIn("dispatcher@factory.example.com");
  expect((await factory(`/incoming-claims/${claim.id}`)).content.commercialWork.rows).toEqual(mark.rows);

  const request = path.replace("/commercial-warranty", "");
  // Read after the sending, so that only the withdrawal lies between the two values of updatedAt.
  const { content: before } = await service(request);
  const withdrawal = { body: { reason: "Ремонт за свой счёт" } };
  const { content: withdrawn } = await service(`/manufacturer-claims/${claim.id}/withdraw`, withdrawal);
  expect(withdrawn.status).toBe("WITHDRAWN");
  expect((await service(request)).content.updatedAt).toBe(before.updatedAt);
});

test("an act that came after the claim is to be compared once", async () => {
  const service = await demo.signIn("dispatcher@service.example.com");
  const path = await repairOf(service, COMMERCIAL_REPAIRS.swivel);
  const { reconciliation } = (await service(path)).content;
  expect(reconciliation).toMatchObject({
    actChanged: true,
    before: null,
    rows: [{ change: "ADDED_TO_ACT" }, {}],
  });
  // The spaces around the note are there to be trimmed, as the last check expects.
  const review = { version: reconciliation.version, note: " Сверено " };
  const { actReview, ...now } = (await service(`${path}/act-review`, { body: review })).content;
  expect(now.reconciliation).toBeNull();
  expect(fits(commercialActReviewSchema, actReview).note).toBe("Сверено");
});
