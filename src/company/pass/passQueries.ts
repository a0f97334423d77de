import { at } from "@/core/at";
import { read } from "@/core/read";
import type { PassSummary } from "./passRecords";

/** Where a user's data for passes stand on the server. */
export const passPath = (userId: string) => at("users", userId, "pass-data");

export const passSummary = (userId: string) => read<PassSummary>(["me", "pass-data"], passPath(userId));
