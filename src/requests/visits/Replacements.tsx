/*
 * Offers other engineers for a visit behind a button that opens and closes the list. Candidates
 * are queried only while it is open, and a picked one is handed to the caller, which opens the
 * move form with it; nothing is saved here.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import type { FollowUpReplacement, FollowUpVisit } from "@/model/requests/followUpVisits";
import { dots } from "@/model/text/texts";
import { formatDateTime } from "@/model/time/dates";
import { Loaded } from "@/ui/Loaded";
import { OptionRow } from "@/ui/OptionRow";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { replacements } from "./visitQueries";

interface Props {
  visit: FollowUpVisit;
  pick(replacement: FollowUpReplacement): void;
}

/** Who could go in place of an engineer who can't or does not answer. */
export function Replacements({ visit, pick }: Props) {
  const [open, setOpen] = useState(false);
  // Spreading the query and setting enabled keeps the request from going out with each visit that
  // needs a replacement. The button's busy sign follows isLoading, so it shows for a first load
  // and not for a refetch behind a list already there.
  const found = useQuery({ ...replacements(visit), enabled: open });
  return (
    <>
      <PrimaryButton
        secondary
        title="Подобрать резервного инженера"
        busy={found.isLoading}
        onPress={() => setOpen(!open)}
      />
      {open && (
        <Loaded
          of={found}
          failed={(failure) => failure.message}
          empty="Свободных инженеров с нужными допусками нет"
        >
          {(candidates) =>
            candidates.map((candidate) => (
              <OptionRow
                key={candidate.engineerId}
                title={dots(
                  candidate.engineer,
                  candidate.keepsWindow ? "С сохранением окна" : "Ближайшее окно",
                  formatDateTime(candidate.startsAt),
                )}
                onPress={() => pick(candidate)}
              />
            ))
          }
        </Loaded>
      )}
    </>
  );
}
