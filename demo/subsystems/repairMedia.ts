/*
 * Keeps the media of repairs in two places that belong together: a descriptive record in the list
 * of its request or past repair, and the uploaded file in a map under the same id. Uploading
 * writes to both, and reading needs only the map. A record without a kept file is served with a
 * sample picture.
 */
import { randomUUID } from "node:crypto";
import { z } from "zod";
import { archiveFileFieldsSchema } from "@/model/equipment/pastRepairBodies";
import type { ArchiveFile } from "@/model/requests/archiveFiles";
import { REPAIR_MEDIA_KINDS, REPAIR_VIDEO_MAX_BYTES } from "@/model/requests/archiveKinds";
import { AppError } from "@/model/server/errors";
import { checked, notFound } from "../http";
import { SAMPLE_PICTURE } from "../pictures";
import { subsystem } from "../subsystem";
import type { World } from "../world";
import { visibleRequest } from "./requestRules";
import type { Person } from "./users";

const videoSchema = z.object({ file: z.file(), poster: z.file().optional() });

/** The lists in which the archive files of requests and of repairs from before stand. */
function holders({ requests, machineCards }: World) {
  return [
    ...requests.map(({ id, repairMedia }) => ({ id, files: repairMedia })),
    ...machineCards.pastRepairs.map(({ row }) => ({ id: row.id, files: row.archiveFiles })),
  ];
}

/**
 * Makes the description only; the caller must store the file under the id created here and add the
 * record to a list.
 */
function recordOf(user: Person, kind: ArchiveFile["kind"], file: File, poster = false): ArchiveFile {
  return {
    id: randomUUID(),
    kind,
    name: file.name,
    mime: file.type,
    sizeBytes: file.size,
    inPassport: false,
    poster,
    createdBy: user.fullName,
    createdById: user.id,
    createdAt: new Date().toISOString(),
  };
}

/** Photos, videos and papers of repairs, with the uploaded files by their ids. */
export const repairMedia = subsystem(
  () => new Map<string, { file: File; poster?: File }>(),
  (routes, world) => {
    routes.post("/requests/:id/repair-videos", async (c) => {
      const request = visibleRequest(world, c);
      const { file, poster } = checked(videoSchema, await c.req.parseBody());
      // Checked before anything is stored, so a refused video leaves neither a file nor a record.
      // A size exactly at the limit passes.
      if (file.size > REPAIR_VIDEO_MAX_BYTES) throw new AppError("FILE_TOO_LARGE", "Видео больше 100 МБ");
      const record = recordOf(c.var.user, "REPAIR_VIDEO", file, !!poster);
      world.repairMedia.set(record.id, { file, poster });
      request.repairMedia.push(record);
      return c.json(record, 201);
    });

    routes.post("/requests/:id/archive-files", async (c) => {
      const form = await c.req.parseBody();
      const { kind } = checked(archiveFileFieldsSchema, form);
      // Searches requests and past repairs alike, since both can receive papers through this
      // route.
      const holder = holders(world).find(({ id }) => id === c.req.param("id"));
      if (!holder) throw notFound("Заявка не найдена");
      // A form without a real file is still accepted, and the sample picture takes its place.
      const file = form.file instanceof File ? form.file : SAMPLE_PICTURE;
      const record = recordOf(c.var.user, kind, file);
      world.repairMedia.set(record.id, { file });
      holder.files.push(record);
      return c.json(record, 201);
    });

    routes.delete("/archive-files/:id", (c) => {
      for (const { files } of holders(world)) {
        const place = files.findIndex(({ id }) => id === c.req.param("id"));
        // The list that holds the file is unknown from the id alone, so each is tried until one
        // contains it. Deleting the same id again finds nothing and ends in the error below.
        if (place < 0) continue;
        const [{ kind }] = files.splice(place, 1) as [ArchiveFile];
        if (REPAIR_MEDIA_KINDS.includes(kind)) world.repairMedia.delete(c.req.param("id"));
        return c.body(null, 204);
      }
      throw notFound("Файл удалён");
    });

    // The pattern admits only file or poster as the last part, so the test below needs just two
    // cases.
    routes.get("/archive-files/:id/:part{file|poster}", (c) => {
      const kept = world.repairMedia.get(c.req.param("id"));
      // An unknown id and a video without a poster both fall back to the picture, and the content
      // type follows whichever file is sent.
      const file = (c.req.param("part") === "file" ? kept?.file : kept?.poster) ?? SAMPLE_PICTURE;
      return new Response(file, { headers: { "Content-Type": file.type } });
    });

    // Players know no sign-in: the link itself is the permission.
    routes.post("/archive-files/:id/stream-link", (c) => c.json({ url: `/streams/${c.req.param("id")}` }));
  },
);
