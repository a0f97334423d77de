import { z } from "zod";
import type { ClaimStatus } from "@/model/warranty/claimCodes";
import { queryOf } from "../http";
import { sampleId } from "../sampleId";
import { subsystem } from "../subsystem";
import type { World } from "../world";

interface Claim {
  id: string;
  number: string;
  status: ClaimStatus;
  requestId: string;
}

const sample = ({ requests }: World): Claim[] =>
  requests
    .filter(({ type }) => type === "WARRANTY")
    .map(({ id }, index) => ({
      id: sampleId("claim", index + 1),
      number: `РК-${index + 301}`,
      status: "SENT",
      requestId: id,
    }));

/** Claims to the makers of machines. */
export const claims = subsystem(sample, (routes, world) => {
  routes.get("/manufacturer-claims", (c) => {
    const { search = "" } = queryOf(c, z.object({ search: z.string().optional() }));
    const own = new Set(
      world.requests.filter(({ company }) => company === c.var.user.company).map(({ id }) => id),
    );
    return c.json(
      world.claims.filter(
        ({ requestId, number }) =>
          own.has(requestId) && number.toLowerCase().includes(search.trim().toLowerCase()),
      ),
    );
  });
});
