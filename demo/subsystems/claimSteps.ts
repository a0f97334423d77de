/*
 * Registers the routes that carry a claim from draft to verdict or withdrawal, changing the
 * records in world.claims in place. A draft becomes SENT; the answer makes it ACCEPTED, REJECTED
 * or INFO_REQUESTED, and a reply to an information request can bring it back to SENT. The handlers
 * check rights, input and current status before they touch the claim, so a refused call leaves it
 * as it was. They then record an event where the step needs one and answer with the claim as
 * shownClaim presents it. Sending and deciding are shared helpers, because two routes lead to
 * each.
 */
import type { Context } from "hono";
import { AppError } from "@/model/server/errors";
import {
  type CompensationInput,
  claimAnswerSchema,
  claimDecideSchema,
  claimDraftSchema,
  claimReplySchema,
  claimWithdrawSchema,
} from "@/model/warranty/claimBodies";
import type { ClaimEventKind, ClaimStatus } from "@/model/warranty/claimCodes";
import type { ClaimEvent } from "@/model/warranty/claimRecords";
import { claimInfoRequestText } from "@/model/warranty/claimRules";
import { claimReplyChanges } from "@/warranty/claimTexts";
import { bodyOf, checked, type Env } from "../http";
import { subsystem } from "../subsystem";
import {
  addEvent,
  answerDue,
  type ClaimRecord,
  claimOf,
  claimRouting,
  draftFields,
  filedClaim,
  followVerdict,
  incomingClaim,
  newClaim,
  newCompensation,
  shownClaim,
} from "./claimRecords";
import { assertMay, changed, companyRequest } from "./requestRules";

/**
 * The common form of an answer, whether the service enters it or the recipient decides it. The
 * decision must be both a claim status and an event kind, since decide writes the same word to
 * both places.
 */
interface Decision {
  decision: Extract<ClaimStatus & ClaimEventKind, "ACCEPTED" | "REJECTED" | "INFO_REQUESTED">;
  text: string;
  compensations: CompensationInput[];
  partRequested: boolean;
}

/**
 * Takes one file, a list of files or no field at all. A missing field becomes [undefined] and is
 * filtered out, as are plain strings.
 */
const filesOf = (form: Record<string, unknown>) =>
  [form.file].flat().filter((file): file is File => file instanceof File);

/** From the draft of a claim to its end. */
export const claimSteps = subsystem(
  () => ({}),
  (routes, world) => {
    const assertStatus = ({ status }: ClaimRecord, ...allowed: ClaimStatus[]) => {
      if (!allowed.includes(status))
        throw new AppError("INVALID_TRANSITION", "Рекламация уже на другом шаге");
    };
    const requestOf = ({ requestId }: ClaimRecord) => world.requests.find(({ id }) => id === requestId)!;

    // Does not look at the status itself. One caller has checked for DRAFT, the other has just
    // created the claim.
    const send = (claim: ClaimRecord) => {
      const sentAt = new Date().toISOString();
      Object.assign(claim, { status: "SENT", sentAt, deadlineAt: answerDue() });
      addEvent(world, claim, "SENT");
    };

    // Only a SENT claim can be decided, so a second answer to the same claim fails until a reply
    // has reopened it.
    const decide = (claim: ClaimRecord, answer: Decision, more: Partial<ClaimEvent> & { file?: File }) => {
      const { decision, text, compensations, partRequested } = answer;
      assertStatus(claim, "SENT");
      // The wait for an answer is over, so the deadline goes. Compensations are replaced as a
      // whole, not added to earlier ones.
      Object.assign(claim, {
        status: decision,
        deadlineAt: null,
        partRequested,
        compensations: compensations.map(newCompensation),
      });
      addEvent(world, claim, decision, { text, ...more });
      // Comes last, when the claim already carries the verdict and its event.
      followVerdict(world, requestOf(claim));
    };

    // Creates the draft on the first save and overwrites its fields on later ones. Once the claim
    // has left DRAFT, saving is refused.
    routes.post("/requests/:id/manufacturer-claim", async (c) => {
      assertMay(c.var.user, "claim:write");
      const request = companyRequest(world, c);
      const draft = await bodyOf(c, claimDraftSchema);
      let claim = claimOf(world, request);
      if (claim) {
        assertStatus(claim, "DRAFT");
        Object.assign(claim, draftFields(request, draft));
      } else {
        // The number is taken before the push, so it grows with the list: with seven claims
        // present the next is 311, then 312.
        claim = newClaim(request, 304 + world.claims.length, draft);
        world.claims.push(claim);
      }
      return c.json(shownClaim(claim));
    });

    routes.post("/requests/:id/manufacturer-claim/route", (c) => {
      assertMay(c.var.user, "claim:write");
      const request = companyRequest(world, c);
      if (claimOf(world, request)) throw new AppError("DUPLICATE", "Рекламация уже направлена");
      if (claimRouting(request).status !== "READY")
        throw new AppError("INVALID_TRANSITION", "Получатель рекламации не найден");
      // The spread makes a new object. That object has to be the one pushed and sent, or the
      // stored claim would miss the changes made by send.
      const claim = { ...newClaim(request, 304 + world.claims.length), assessment: true };
      world.claims.push(claim);
      send(claim);
      return c.json(shownClaim(claim));
    });

    routes.post("/manufacturer-claims/:id/sent", (c) => {
      const claim = filedClaim(world, c);
      assertStatus(claim, "DRAFT");
      // The gaps that block sending are the issues shownClaim reports, and the error message lists
      // them joined by semicolons.
      const { issues } = shownClaim(claim);
      if (issues.length > 0) throw new AppError("INVALID_TRANSITION", issues.join("; "));
      send(claim);
      return c.json(shownClaim(claim));
    });

    routes.post("/manufacturer-claims/:id/answer", async (c) => {
      const claim = filedClaim(world, c);
      const form = await c.req.parseBody();
      // The form is validated before decide runs. Without an attachment the file is simply
      // undefined.
      decide(claim, checked(claimAnswerSchema, form), { file: filesOf(form)[0] });
      return c.json(shownClaim(claim));
    });

    routes.post("/incoming-claims/:id/decide", async (c) => {
      const claim = incomingClaim(world, c);
      const { requestedItems, commercialRowId, ...body } = await bodyOf(c, claimDecideSchema);
      const text = claimInfoRequestText(requestedItems, body.text);
      // Spreading an undefined commercialRowId adds nothing, so the event gets that key only when
      // the decision concerns a row.
      decide(claim, { ...body, text }, { ...(commercialRowId && { commercialRowId }) });
      return c.json(shownClaim(claim));
    });

    const replyOf = async (c: Context<Env>) => {
      const isForm = c.req.header("Content-Type")?.startsWith("multipart/");
      // With all set, repeated file fields arrive as a list instead of only the last one. A JSON
      // reply has no files.
      const form = isForm ? await c.req.parseBody({ all: true }) : await c.req.json();
      return { ...checked(claimReplySchema, form), files: isForm ? filesOf(form) : [] };
    };

    routes.post("/manufacturer-claims/:id/reply", async (c) => {
      const claim = filedClaim(world, c);
      const { text, files, questionId, serialNumber, engineHours } = await replyOf(c);
      assertStatus(claim, "INFO_REQUESTED");
      const fields = claimReplyChanges(claim, { serialNumber, engineHours: engineHours?.toString() });
      // The event takes the first file as its document, while materials names every file sent.
      addEvent(world, claim, "INFO_PROVIDED", {
        text,
        file: files[0],
        materials: { files: files.map(({ name }) => name), fields },
      });
      const rows = claim.commercialDecisions ?? [];
      for (const row of rows) if (questionId && row.questionId === questionId) row.status = "INFO_PROVIDED";
      // A claim goes back to SENT with a new deadline only when no row still waits for
      // information. With rows asked under q1 and q2, a reply to q1 leaves the claim in
      // INFO_REQUESTED and the reply to q2 releases it. A claim without rows is released by its
      // first reply.
      if (!rows.some(({ status }) => status === "INFO_REQUESTED"))
        Object.assign(claim, { status: "SENT", deadlineAt: answerDue() });
      return c.json(shownClaim(claim));
    });

    routes.post("/manufacturer-claims/:id/withdraw", async (c) => {
      const claim = filedClaim(world, c);
      const { reason } = await bodyOf(c, claimWithdrawSchema);
      // After a verdict, ACCEPTED or REJECTED, a claim can no longer be withdrawn.
      assertStatus(claim, "DRAFT", "SENT", "INFO_REQUESTED");
      Object.assign(claim, { status: "WITHDRAWN", deadlineAt: null });
      addEvent(world, claim, "WITHDRAWN", { text: reason });
      // The request becomes an ordinary repair again, unless the claim has commercial work, in
      // which case it is left alone.
      if (!claim.commercialWork) changed(requestOf(claim), { type: "REPAIR" });
      return c.json(shownClaim(claim));
    });
  },
);
