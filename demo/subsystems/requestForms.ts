/*
 * Creates requests, corrects them, and adds or removes photos of the defect. Each handler checks
 * its input and the user's rights before it writes to the world, so a refused call leaves nothing
 * behind. New requests are built by requestRecord, the same function that builds sample ones, and
 * then filled with what only the form knows. Corrections go through changed, after a comparison of
 * versions.
 */
import type { Context } from "hono";
import { z } from "zod";
import { createRequestSchema, updateRequestSchema } from "@/model/requests/requestBodies";
import { AppError } from "@/model/server/errors";
import { LIMITS } from "@/model/server/limits";
import { bodyOf, checked, type Env, notFound } from "../http";
import { subsystem } from "../subsystem";
import type { World } from "../world";
import { newRepeatCase } from "./repeatCase";
import { newPhoto, requestRecord, userRef } from "./requestRecords";
import { assertMay, assertVersion, changed, companyRequest, detailFor } from "./requestRules";
import { takeStep } from "./requestSteps";

/**
 * The id matches only hex digits and hyphens, so a path such as /requests/repeat-report does not
 * fall into these routes.
 */
const REQUEST = "/requests/:id{[0-9a-f-]+}";
const photoSchema = z.object({ file: z.file().min(1).mime(["image/jpeg", "image/png"]) });

/** What dispatchers write into requests: new ones, corrections, photos of the defect. */
export const requestForms = subsystem(
  () => ({}),
  (routes, world) => {
    routes.post("/requests", async (c) => {
      const { user } = c.var;
      const body = await bodyOf(c, createRequestSchema);
      assertMay(user, "request:create");
      const place = placeOf(world, c, body);
      const { title, description, type, priority, workTypeIds = [] } = body;
      // Ids that match no work type are dropped without an error. Names are passed on because
      // requestRecord looks work types up by name.
      const workTypes = world.workTypes.filter(({ id }) => workTypeIds.includes(id)).map(({ name }) => name);
      const written = { title, description, type, priority, workTypes, status: "DRAFT", age: 0 } as const;
      // The count of requests plus one sets the id and the printed number: with 40 requests this
      // is the 41st, and its number ends in 1959.
      const request = requestRecord({ ...written, ...place }, world.requests.length + 1, world);
      Object.assign(request, {
        createdBy: userRef(user),
        plannedAt: body.plannedAt ?? null,
        plannedHours: body.plannedHours ?? null,
        reportedEngineHours: body.reportedEngineHours ?? null,
        contactName: body.contactName ?? null,
        contactPhone: body.contactPhone ?? null,
      });
      // The step is taken before the request is stored, so if it throws, no half-made request
      // remains.
      if (body.start)
        takeStep("start", { request, user, users: world.users, now: new Date().toISOString() }, undefined);
      world.requests.push(request);
      // Without a repeatIntakeId, or with one of another company, nothing is found and the request
      // is created all the same.
      const intake = world.intakes.find(
        ({ id, company }) => id === body.repeatIntakeId && company === user.company,
      );
      if (intake)
        Object.assign(intake, { status: "CONVERTED", request: { id: request.id, number: request.number } });
      // A repair source wins over a warranty source when both are sent; the last argument tells
      // newRepeatCase which of the two it was.
      const repeated = body.repeatRepairSourceId ?? body.repeatWarrantySourceId;
      if (repeated)
        world.repeatRepairs.push(newRepeatCase(world, request.id, repeated, !!body.repeatRepairSourceId));
      return c.json(detailFor(user, request), 201);
    });

    routes.patch(REQUEST, async (c) => {
      const { user } = c.var;
      // clientId and start are taken out so that they do not reach the request with the texts. The
      // client follows from the site instead.
      const {
        equipmentId,
        siteId,
        clientId: _,
        start: _start,
        workTypeIds,
        ...texts
      } = await bodyOf(c, updateRequestSchema);
      const request = companyRequest(world, c);
      assertMay(user, "request:update");
      assertVersion(request, c.req.header("If-Match"));
      // The machine and the site of a deal are the customer's: who leaves them as they are need not have them.
      const now = { equipmentId: request.equipment.id, siteId: request.site.id };
      const wanted = { equipmentId: equipmentId ?? now.equipmentId, siteId: siteId ?? now.siteId };
      const isMoved = wanted.equipmentId !== now.equipmentId || wanted.siteId !== now.siteId;
      const { title, description, type, status } = request;
      const sample = { title, description, type, status, age: 0 };
      // A throwaway record, built only for the form in which a request holds its machine, site and
      // client. It is not stored, so the number 0 does no harm.
      const moved = isMoved && requestRecord({ ...sample, ...placeOf(world, c, wanted) }, 0, world);
      // A missing list leaves the work types alone, while an empty one clears them.
      const workTypes = workTypeIds && world.workTypes.filter(({ id }) => workTypeIds.includes(id));
      changed(request, {
        ...texts,
        ...(workTypes && { workTypes }),
        ...(moved && { equipment: moved.equipment, site: moved.site, client: moved.client }),
      });
      return c.json(detailFor(user, request));
    });

    routes.post(`${REQUEST}/problem-photos`, async (c) => {
      const { file } = checked(photoSchema, await c.req.parseBody());
      const request = companyRequest(world, c);
      assertMay(c.var.user, "request:update");
      // Only photos of the defect count towards the limit; those of arrival and work do not.
      if (request.photos.filter(({ kind }) => kind === "PROBLEM").length >= LIMITS.MAX_PROBLEM_PHOTOS)
        throw new AppError(
          "PHOTO_LIMIT_REACHED",
          `Не больше ${LIMITS.MAX_PROBLEM_PHOTOS} фото неисправности`,
        );
      const takenAt = new Date().toISOString();
      const photo = newPhoto(request.id, { kind: "PROBLEM", takenAt, sizeBytes: file.size });
      // The file is kept apart from the request, under the id of its photo; the request holds only
      // the description.
      world.photoFiles.set(photo.id, file);
      changed(request, { photos: [...request.photos, photo] });
      return c.json(photo, 201);
    });

    routes.delete(`${REQUEST}/problem-photos/:photoId`, (c) => {
      const request = companyRequest(world, c);
      assertMay(c.var.user, "request:update");
      // An unknown photo id leaves the list as it was and is answered with 204 too.
      changed(request, { photos: request.photos.filter(({ id }) => id !== c.req.param("photoId")) });
      return c.body(null, 204);
    });
  },
);

/**
 * Finds the machine and the site within the user's company. If either is missing or belongs to
 * another company, the answer is the same 404, which does not tell which one it was.
 */
function placeOf(world: World, c: Context<Env>, ids: { equipmentId: string; siteId: string }) {
  const { company } = c.var.user;
  const machine = world.equipment.find((known) => known.id === ids.equipmentId && known.company === company);
  const site = world.sites.find((known) => known.id === ids.siteId && known.company === company);
  if (!machine || !site) throw notFound("Машина или объект не найдены");
  return { machine, site };
}
