/*
 * Keeps the last search asked for in state and lets useQuery fetch it. While that state is null
 * the query is disabled, so typing in the form starts no request until run is called.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import type { Store } from "@/ui/formStore";
import type { FleetFieldWork } from "../queries";
import type { useVisitVersion } from "../useVisitVersion";
import { type OptionSearch, visitOptions } from "./optionQueries";
import { optionsQuery, type ProposalTexts } from "./windowRules";

export interface SearchProps {
  /** The request's. */
  id: string;
  of: Store<ProposalTexts>;
  work: FleetFieldWork;
  withVersion: ReturnType<typeof useVisitVersion>;
  close(): void;
}

/** Windows like the typed one, asked for at each press. */
export function useOptionSearch(id: string, form: Store<ProposalTexts>) {
  const [asked, setAsked] = useState<OptionSearch | null>(null);
  const [press, setPress] = useState(1);
  const { data: options, error, isFetching } = useQuery(visitOptions(id, asked));
  return {
    options,
    error,
    busy: isFetching,
    run(more: Pick<OptionSearch, "backup">) {
      // The press number is part of the query key, so a second press with the same times still
      // fetches, in spite of the infinite staleTime.
      setAsked({ ...optionsQuery(form.get()), ...more, press });
      setPress(press + 1);
    },
    forget: () => setAsked(null),
  };
}
