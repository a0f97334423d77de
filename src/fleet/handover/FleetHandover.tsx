/*
 * Shows the handovers of one branch and lets an editor hand over the present shift. The chosen
 * branch picks the list query, and its answer supplies the branches to choose from, the possible
 * recipients and the handovers themselves. The form and the state of the pickers live here, above
 * Loaded, so what was typed outlasts SendHandover when that is taken off the screen.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { Text } from "react-native";
import { DEFAULT_FLEET_ACK_MINUTES } from "@/model/fleet/fleetCodes";
import { Entries } from "@/ui/Entries";
import { Loaded } from "@/ui/Loaded";
import { Picker } from "@/ui/Picker";
import { Section } from "@/ui/Section";
import { useTheme } from "@/ui/theme";
import { useForm } from "@/ui/useForm";
import { useOneOpen } from "@/ui/useOneOpen";
import { type AskedBranch, branchLabel } from "../branches";
import { HandoverCard } from "./HandoverCard";
import { HandoverNotices } from "./HandoverNotices";
import { handovers } from "./handoverQueries";
import type { FleetHandoverList } from "./handoverRecords";
import { SendHandover } from "./SendHandover";

/**
 * The minutes are a string because the form holds texts, as they are typed.
 */
const NOTHING_TYPED = { recipientId: "", note: "", minutes: String(DEFAULT_FLEET_ACK_MINUTES) };

/** The shifts handed over in a branch, and the form that hands over the present one. */
export function FleetHandover({ editable }: { editable: boolean }) {
  const [branch, setBranch] = useState<AskedBranch>(null);
  const form = useForm(NOTHING_TYPED);
  const pickers = useOneOpen();
  // Another branch means another query. Until one is chosen the branch is null, and the picker's
  // title comes from the branch named in the answer.
  const list = useQuery(handovers(branch));
  const chooseBranch = (name: string) => {
    setBranch(name);
    // Recipients come with the list of a branch, so the one chosen before may not be among the new
    // ones. The note and the minutes are kept.
    form.fill({ recipientId: "" });
  };
  return (
    <Section title="Передача смены" awaits={list.data?.items.some(({ canAcknowledge }) => canAcknowledge)}>
      {editable && <HandoverNotices />}
      <Loaded of={list} wait="Загрузка…" failed={({ message }) => message || "Не удалось загрузить передачи"}>
        {(answer) => (
          <>
            {answer.branches.length > 0 && (
              <Picker
                of={pickers}
                name="branch"
                title={branchLabel(answer.branchName)}
                options={answer.branches.map((name) => ({ value: name ?? "", label: branchLabel(name) }))}
                choose={chooseBranch}
              />
            )}
            {editable && answer.recipients.length > 0 && (
              <SendHandover list={answer} branch={branch} form={form} pickers={pickers} />
            )}
            <Sent list={answer} branch={branch} editable={editable} />
          </>
        )}
      </Loaded>
    </Section>
  );
}

interface SentProps {
  list: FleetHandoverList;
  /**
   * The branch that was asked for, not the one named in the answer: HandoverCard needs it to find
   * the same list query again.
   */
  branch: AskedBranch;
  editable: boolean;
}

/**
 * The note about a missing dispatcher appears only where SendHandover doesn't, as one needs an
 * empty list of recipients and the other a filled one. With no branches at all the note is left
 * out too.
 */
function Sent({ list, branch, editable }: SentProps) {
  const { text } = useTheme();
  const { branches, recipients, items } = list;
  return (
    <>
      {editable && branches.length > 0 && recipients.length === 0 && (
        <Text style={text.secondary}>Для передачи нужен ещё один диспетчер с доступом к филиалу.</Text>
      )}
      {items.length === 0 && <Text style={text.secondary}>Передач в этом филиале пока нет.</Text>}
      <Entries of={items}>{(item) => <HandoverCard item={item} branch={branch} />}</Entries>
    </>
  );
}
