import type { Context } from "hono";
import { z } from "zod";
import { ENGINEER_PHOTO_KINDS, photoLimit } from "@/model/requests/requestPhotos";
import { AppError } from "@/model/server/errors";
import { checkedInstant } from "@/model/server/fields";
import { LIMITS } from "@/model/server/limits";
import { checked, type Env, notFound } from "../http";
import { SAMPLE_PICTURE } from "../pictures";
import { subsystem } from "../subsystem";
import type { World } from "../world";
import { newPhoto } from "./requestRecords";
import { assertMay, changed, companyRequest, visibleRequest } from "./requestRules";

const fileSchema = z.object({ file: z.file().min(1).mime(["image/jpeg", "image/png"]) });

const photoSchema = fileSchema.extend({
  takenAt: checkedInstant.default(() => new Date().toISOString()),
  caption: z.string().max(200).nullable().default(null),
  kind: z.enum(ENGINEER_PHOTO_KINDS).default("WORK"),
  light: z.literal("1").optional(),
});

async function formOf<S extends z.ZodType<{ file: File }>>(c: Context, schema: S): Promise<z.output<S>> {
  const form = checked(schema, await c.req.parseBody());
  if (form.file.size > LIMITS.MAX_PHOTO_SIZE_BYTES) throw new AppError("FILE_TOO_LARGE", "Фото больше 5 МБ");
  return form;
}

/** Uploaded files by their photos' ids. */
const sample = () => new Map<string, File>();

/** Under which keys the phones have sent the photos, by the photos' ids. */
export const photoUploads = subsystem(() => new Map<string, string>());

export function photoAnswer({ photoFiles }: Pick<World, "photoFiles">, id: string): Response {
  const file = photoFiles.get(id) ?? SAMPLE_PICTURE;
  return new Response(file, { headers: { "Content-Type": file.type } });
}

/** The photos that the engineer takes on site. */
export const photoFiles = subsystem(sample, (routes, world) => {
  const ownRequest = (c: Context<Env>) => {
    const request = companyRequest(world, c);
    assertMay(c.var.user, "request:photo");
    if (request.assignedTo?.id !== c.var.user.id) {
      throw new AppError("NOT_ASSIGNEE", "Фото добавляет назначенный исполнитель");
    }
    return request;
  };

  routes.post("/requests/:id/photos", async (c) => {
    const { file, takenAt, kind, light, caption } = await formOf(c, photoSchema);
    const request = ownRequest(c);
    if (request.status !== "IN_PROGRESS" && request.status !== "ON_OBJECT") {
      throw new AppError("INVALID_TRANSITION", "Фото добавляют, пока идут работы");
    }
    if (request.photos.filter((known) => known.kind === kind).length >= photoLimit(kind)) {
      throw new AppError("PHOTO_LIMIT_REACHED", `Не больше ${photoLimit(kind)} фото этого вида`);
    }
    const photo = newPhoto(request.id, {
      kind,
      takenAt,
      caption,
      sizeBytes: file.size,
      light: light === "1",
    });
    world.photoFiles.set(photo.id, file);
    const uploadKey = c.req.header("Idempotency-Key");
    if (uploadKey) world.photoUploads.set(photo.id, uploadKey);
    changed(request, { photos: [...request.photos, photo] });
    return c.json(photo, 201);
  });

  routes.put("/requests/:id/photos/:photoId", async (c) => {
    const { file } = await formOf(c, fileSchema);
    const request = ownRequest(c);
    const photo = request.photos.find(({ id }) => id === c.req.param("photoId"));
    if (!photo) throw notFound("Фото удалено");
    const full = { ...photo, sizeBytes: file.size, light: false };
    world.photoFiles.set(photo.id, file);
    changed(request, { photos: request.photos.map((known) => (known === photo ? full : known)) });
    return c.json(full);
  });

  // A thumbnail is the same file: the samples and the tests' photos are small enough.
  routes.get("/requests/:id/photos/:photoId", (c) => {
    const { photos, contractor } = visibleRequest(world, c);
    const photo = [...photos, ...(contractor?.request?.photos ?? [])].find(
      ({ id }) => id === c.req.param("photoId"),
    );
    if (!photo) throw notFound("Фото удалено");
    return photoAnswer(world, photo.id);
  });
});
