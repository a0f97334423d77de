/*
 * Opens the request's claim screens: the draft, or the form of one step, whose kind travels as a
 * route parameter.
 */
import { router } from "expo-router";
import { requestScreenPath } from "@/model/requests/requestLinks";
import type { StepForm } from "./steps/claimStep";

export const openClaimDraft = (requestId: string) => router.push(requestScreenPath(requestId, "claim"));

export const openClaimStep = (requestId: string, kind: StepForm) =>
  router.push(requestScreenPath(requestId, "claim-action", { kind }));
