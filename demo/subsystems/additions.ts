/*
 * Takes an addition to a request from its creation through pricing and sending to the customer's
 * answer, given by signature on site or in the app. Later calls name only the addition, so decided
 * finds its request, applies a change and stores the new list. The helpers open and unpriced throw
 * when the status forbids a step, and they run before anything is stored.
 */
import type { Context } from "hono";
import { z } from "zod";
import type { Addition } from "@/model/requests/additions";
import { PATH_PATTERN } from "@/model/requests/signatures";
import { fromText } from "@/model/server/bodyFields";
import { AppError } from "@/model/server/errors";
import { checkedInstant, uuid } from "@/model/server/fields";
import { canSignOnSite } from "@/requests/additions/additionRules";
import { bodyOf, type Env, notFound } from "../http";
import { once } from "../once";
import { subsystem } from "../subsystem";
import { moneyOf, newAddition } from "./additionRecord";
import type { RequestRecord } from "./requestRecords";
import { additionFor, assertMay, canSee, changed, companyRequest } from "./requestRules";
import type { Person } from "./users";

/**
 * Trimmed before it is measured, so spaces don't count towards the two characters.
 */
const name = z.string().trim().min(2);
/**
 * Null stands for a price that is still to be set, while 0 is a price.
 */
const price = z.number().nonnegative().nullable();

const lineSchema = z.discriminatedUnion("kind", [
  z.object({ kind: z.literal("WORK"), name, hours: z.number().positive(), rate: price }),
  z.object({
    kind: z.literal("PART"),
    name,
    article: z.string().nullable(),
    quantity: z.number().positive(),
    unit: z.string().min(1),
    price,
    partId: uuid.optional(),
  }),
]);

/**
 * A refusal is signed as well, so both variants need these fields.
 */
const answer = {
  signerName: z.string().trim().min(3),
  signerPosition: z.string().trim().min(2),
  path: z.string().regex(PATH_PATTERN),
  signedAt: checkedInstant,
};
/** What the customer's representative signed on the engineer's phone. */
const signatureSchema = z.discriminatedUnion("agree", [
  z.object({ agree: z.literal(true), ...answer }),
  z.object({ agree: z.literal(false), ...answer, reason: z.string().trim().min(3) }),
]);

const additionSchema = z.object({
  /** The same addition may arrive twice. */
  key: z.string().min(8),
  reason: z.string().trim().min(5),
  lines: z.array(lineSchema).min(1).max(50),
  clientCreatedAt: checkedInstant,
  signature: signatureSchema.optional(),
  send: z.boolean().optional(),
});

const typedPrice = fromText(z.number("Укажите цену числом").nonnegative("Цена не меньше нуля")).optional();
const pricesSchema = z.object({ lines: z.array(z.object({ rate: typedPrice, price: typedPrice })) });

/** The addition, while it still waits for an answer. */
function open(addition: Addition): Addition {
  // Returns the addition itself, so the check can stand right inside the spread that builds the
  // changed copy.
  if (addition.status === "PENDING") return addition;
  throw new AppError("INVALID_TRANSITION", "По этим работам заказчик уже ответил");
}

/** What the customer has seen or agreed to keeps its price. */
function unpriced(addition: Addition): Addition {
  const { status, sentAt, priced } = addition;
  // Prices may be set in two cases: the addition is pending and was not sent, or it was approved
  // while still unpriced. A pending one with sentAt set is refused, and so is a rejected or
  // withdrawn one.
  if (status === "PENDING" ? !sentAt : status === "APPROVED" && !priced) return addition;
  throw new AppError("INVALID_TRANSITION", "Заказчик уже видел эти цены");
}

function signed(waiting: Addition, signature: z.output<typeof signatureSchema>, signLimit: number | null) {
  const addition = open(waiting);
  // The limit holds only for consent; a refusal can be signed whatever the sum.
  if (signature.agree && !canSignOnSite(addition.total, signLimit)) {
    throw new AppError("VALIDATION_ERROR", "Сумма выше той, что подписывают на месте");
  }
  const { signerName, signerPosition, signedAt } = signature;
  const decision = signature.agree
    ? ({ status: "APPROVED", approvedVia: "SIGNATURE" } as const)
    : ({ status: "REJECTED", rejectReason: signature.reason } as const);
  return { ...addition, ...decision, signerName, signerPosition, signedAt };
}

function assertOwnWork(user: Person, request: RequestRecord): void {
  if (!canSee(user, request)) throw new AppError("NOT_ASSIGNEE", "Заявка передана другому инженеру");
}

/** Additions are kept in their requests. */
const sample = () => ({});

/** Works beyond the request, found on site and signed for there. */
export const additions = subsystem(sample, (routes, world) => {
  routes.post("/requests/:id/additions", async (c) => {
    const { key, lines, signature, reason, send } = await bodyOf(c, additionSchema);
    // The key is part of the body, so the body has to be parsed before the repeat check. All that
    // changes the world happens inside the callback.
    return once(world, c, key, async () => {
      const request = companyRequest(world, c);
      assertOwnWork(c.var.user, request);
      if (!request.additionTerms) {
        throw new AppError("VALIDATION_ERROR", "Заказчик — своя организация: впишите работы в отчёт");
      }
      // The total is only a placeholder that completes the line's type; newAddition computes the
      // real one.
      const withTotals = lines.map((line) => ({ ...line, total: null }));
      const createdBy = c.var.user.fullName;
      // Additions are never taken out of the list, even when withdrawn, so its length gives the
      // next free number.
      const seq = request.additions.length + 1;
      const made = newAddition(request.id, seq, { reason, lines: withTotals, send, createdBy });
      // An addition that comes with a signature is decided before it is stored. If the sum is
      // above the limit, signed throws and the request gets no addition at all.
      const addition = signature ? signed(made, signature, request.additionTerms.signLimit) : made;
      changed(request, { additions: [...request.additions, addition] });
      return c.json(additionFor(c.var.user, addition), 201);
    });
  });

  /** Changes the addition that the call names, where its status still allows it. */
  const decided = (c: Context<Env>, change: (addition: Addition, request: RequestRecord) => Addition) => {
    const additionId = c.req.param("additionId");
    // The path has no request id, so the search goes through the requests of the user's own
    // company. An addition of another company is simply not found.
    const request = world.requests.find(
      ({ company, additions }) =>
        company === c.var.user.company && additions.some(({ id }) => id === additionId),
    );
    if (!request) throw notFound();
    assertOwnWork(c.var.user, request);
    // The change runs while the new list is built. If it throws, changed is not reached and the
    // request stays as it was.
    const additions = request.additions.map((one) => (one.id === additionId ? change(one, request) : one));
    changed(request, { additions });
    return c.json(additionFor(c.var.user, additions.find(({ id }) => id === additionId)!));
  };

  routes.post("/additions/:additionId/sign", async (c) => {
    const signature = await bodyOf(c, signatureSchema);
    return decided(c, (addition, { additionTerms }) =>
      signed(addition, signature, additionTerms?.signLimit ?? null),
    );
  });

  routes.post("/additions/:additionId/prices", async (c) => {
    const { lines } = await bodyOf(c, pricesSchema);
    assertMay(c.var.user, "request:assign");
    return decided(c, (addition) => {
      // Prices belong to lines by position, not by id, so the caller sends one entry for each
      // line, in the same order. A WORK line takes rate, a PART line takes price.
      const priced = unpriced(addition).lines.map((line, place) =>
        line.kind === "WORK"
          ? { ...line, rate: lines[place]!.rate! }
          : { ...line, price: lines[place]!.price! },
      );
      // Pricing completes a send that was asked for earlier: with sendRequested set, the customer
      // gets the addition now. Otherwise sentAt keeps its value.
      const sentAt = addition.sendRequested ? new Date().toISOString() : addition.sentAt;
      return { ...addition, ...moneyOf(priced), sentAt };
    });
  });

  const now = () => new Date().toISOString();
  // Used for answers given in the app; a signed answer carries the signer's name and signedAt
  // instead.
  const decision = ({ fullName }: Person) => ({ decidedBy: fullName, decidedAt: now() });

  // Without prices there is nothing to show yet, so only the wish is noted, and the prices route
  // sets sentAt later.
  routes.post("/additions/:additionId/send", (c) =>
    decided(c, (addition) =>
      addition.priced ? { ...open(addition), sentAt: now() } : { ...open(addition), sendRequested: true },
    ),
  );
  routes.post("/additions/:additionId/withdraw", (c) =>
    decided(c, (addition) => ({ ...open(addition), status: "WITHDRAWN" })),
  );
  // The order of the spreads matters: the status has to come after the old addition, or PENDING
  // would overwrite it.
  routes.post("/additions/:additionId/approve", (c) =>
    decided(c, (addition) => ({
      ...open(addition),
      ...decision(c.var.user),
      status: "APPROVED",
      approvedVia: "APP",
    })),
  );
  routes.post("/additions/:additionId/reject", async (c) => {
    const { reason: rejectReason } = await bodyOf(c, z.object({ reason: z.string().trim().min(3) }));
    return decided(c, (addition) => ({
      ...open(addition),
      ...decision(c.var.user),
      status: "REJECTED",
      rejectReason,
    }));
  });
  // Adds a time next to the status, which itself stays as it is.
  routes.post("/additions/:additionId/authorize-installation", (c) => {
    assertMay(c.var.user, "request:assign");
    return decided(c, (addition) => ({ ...addition, installationApprovedAt: now() }));
  });
});
