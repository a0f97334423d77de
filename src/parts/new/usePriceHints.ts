/*
 * Reduces the form and its rows to one string key, waits for the key to settle, and builds both
 * price queries from what is read back out of it. Keystrokes touch only variables inside the
 * effect until the pause ends.
 */
import { useQuery } from "@tanstack/react-query";
import { useEffect, useState } from "react";
import type { FormRows } from "@/ui/formRows";
import type { FormStore } from "@/ui/formStore";
import { marketPriceHints, ownPriceHints } from "../queries";
import { askedOf, hintKey } from "./hintKey";
import type { QuoteFormLine } from "./quoteFormRules";

const REST_MS = 500;

/** What the market and the buyer's own suppliers ask for the typed articles, once he has paused. */
export function usePriceHints(form: FormStore<"brand" | "city">, rows: FormRows<QuoteFormLine>) {
  const [key, setKey] = useState("");
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout> | undefined;
    let last = "";
    const follow = () => {
      const next = hintKey({ ...form.get(), lines: rows.get().rows });
      // An edit that leaves the key as it was does not restart the wait.
      if (next === last) return;
      last = next;
      clearTimeout(timer);
      timer = setTimeout(() => setKey(next), REST_MS);
    };
    // Called once at the start, so articles already in the form get hints without an edit.
    follow();
    const stops = [form.subscribe(follow), rows.subscribe(follow)];
    return () => {
      clearTimeout(timer);
      for (const stop of stops) stop();
    };
  }, [form, rows]);

  const asked = askedOf(key);
  // The state starts as an empty key, which keeps both queries off until the first pause.
  const market = useQuery({ ...marketPriceHints(asked), enabled: !!asked.brand && !!asked.city && !!key });
  const own = useQuery({ ...ownPriceHints(asked.articles), enabled: !!key });
  return { market: market.data, own: own.data };
}
