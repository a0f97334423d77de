import { router } from "expo-router";
import type { StepForm } from "./steps/claimStep";

export const openClaimDraft = (requestId: string) => router.push(`/request/${requestId}/claim`);

export const openClaimStep = (requestId: string, kind: StepForm) =>
  router.push(`/request/${requestId}/claim-action?kind=${kind}`);
