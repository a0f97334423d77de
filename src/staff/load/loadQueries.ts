import { at } from "@/core/at";
import { read } from "@/core/read";
import { addIsoDays } from "@/model/time/days";
import { MY_LOAD_DAYS } from "../dayLoad";
import type { EngineerDays } from "../engineerDays";

/** An engineer's own days from the given one on, or those that the server gives by itself. */
export const ownDays = (from: string | null) =>
  read<EngineerDays>(["engineer-days", "me", from], at("engineer-days"), {
    query: from ? { from, to: addIsoDays(from, MY_LOAD_DAYS - 1) } : undefined,
  });
