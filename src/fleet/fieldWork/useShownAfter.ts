import { useReadAfter } from "@/ui/useReadAfter";
import { fleetFieldWork } from "./queries";

/** Holds back an answer until the card shows what it has changed. */
export const useShownAfter = (requestId: string) => useReadAfter(fleetFieldWork(requestId));
