import { z } from "zod";
import { checked } from "../http";
import { subsystem } from "../subsystem";
import { changed, companyRequest, detailFor } from "./requestRules";

const actSchema = z.object({ file: z.file().min(1).mime(["image/jpeg", "image/png"]) });
const sample = () => ({});

/** The acts of contractors outside the platform, whose works the office hands in for them. */
export const externalWorks = subsystem(sample, (routes, world) => {
  routes.post("/requests/:id/external-act", async (c) => {
    const { file } = checked(actSchema, await c.req.parseBody());
    const request = companyRequest(world, c);
    changed(request, { externalAct: { name: file.name, mime: file.type } });
    return c.json(detailFor(c.var.user, request));
  });
});
