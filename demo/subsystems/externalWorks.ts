import { z } from "zod";
import { externalCompleteSchema } from "@/model/exchange/agreementBodies";
import { checked } from "../http";
import { subsystem } from "../subsystem";
import { changed, companyRequest, detailFor } from "./requestRules";
import { takeStep } from "./requestSteps";

const actSchema = z.object({ file: z.file().min(1).mime(["image/jpeg", "image/png"]) });
const sample = () => ({});

/** The works of contractors outside the platform, which the office hands in for them. */
export const externalWorks = subsystem(sample, (routes, world) => {
  routes.post("/requests/:id/external-act", async (c) => {
    const { file } = checked(actSchema, await c.req.parseBody());
    const request = companyRequest(world, c);
    changed(request, { externalAct: { name: file.name, mime: file.type } });
    return c.json(detailFor(c.var.user, request));
  });

  routes.post("/requests/:id/external-complete", async (c) => {
    const { engineerReport, price } = checked(externalCompleteSchema, await c.req.json());
    const { user } = c.var;
    const request = companyRequest(world, c);
    const moment = { request, user, users: world.users, now: new Date().toISOString() };
    takeStep("complete", moment, { engineerReport, engineerHours: 1 });
    changed(request, { engineerHours: null, externalPrice: price });
    return c.json(detailFor(user, request));
  });
});
