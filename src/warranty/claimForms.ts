import { type Href, router } from "expo-router";

/** The draft of a claim, or a step that needs a form. */
export type ClaimForm = "draft" | "answer" | "reply" | "ship" | "received" | "withdraw";

/** A button joins when the form that it opens exists. */
const FORMS: readonly ClaimForm[] = [];
export const hasForm = (form: ClaimForm): boolean => FORMS.includes(form);

export function openClaimForm(requestId: string, form: ClaimForm): void {
  const path = form === "draft" ? "claim" : `claim-action?kind=${form}`;
  router.push(`/request/${requestId}/${path}` as Href);
}
