import { randomUUID } from "node:crypto";
import { subsystem } from "../subsystem";
import { assertMay, visibleRequest } from "./requestRules";

/** The tokens of the pages on which customers follow their requests, by the requests' ids. */
const sample = () => new Map<string, string>();

export const customerLinks = subsystem(sample, (routes, world) => {
  routes.post("/requests/:id/customer-link/:rotate?", (c) => {
    assertMay(c.var.user, "request:create");
    const { id } = visibleRequest(world, c);
    const token = (!c.req.param("rotate") && world.customerLinks.get(id)) || randomUUID();
    world.customerLinks.set(id, token);
    return c.json({ token, expiresAt: null });
  });
});
