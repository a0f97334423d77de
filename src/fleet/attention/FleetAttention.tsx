/*
 * Gathers overdue visits, clarifications, handovers, repair checks and fleet events into one
 * section with filters. The parent gives part of the sources, and the two that concern dispatchers
 * are queried here. `attentionList` applies the branch, kind and quick filter to all of them on
 * each render, so this component keeps just the choice, the page size and the open picker. Every
 * change of filter goes through `choose`.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { StyleSheet, Text, View } from "react-native";
import { useSession } from "@/core/session";
import { overdueReplies } from "@/requests/visits/visitQueries";
import { Chip } from "@/ui/Chip";
import { Entries } from "@/ui/Entries";
import { Group } from "@/ui/Group";
import { Lines } from "@/ui/Lines";
import { LinkLines } from "@/ui/LinkLines";
import { OptionsDialog } from "@/ui/OptionsDialog";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { SideBySide } from "@/ui/SideBySide";
import { spacing, useTheme } from "@/ui/theme";
import { useMinute } from "@/ui/useMinute";
import { FLEET_ATTENTION_FILTERS } from "../attentionRules";
import { branchKey } from "../branches";
import { AttentionEvent } from "./AttentionEvent";
import {
  type AttentionChoice,
  type AttentionSources,
  attentionList,
  branchOptions,
  KIND_OPTIONS,
} from "./attentionList";
import { clarificationQueue } from "./attentionQueries";
import { handoverLink, questionLink, repairCheckLines, repairCheckLinks, visitLink } from "./attentionTexts";

/**
 * Counts entries in each list separately, not in the section as a whole.
 */
const PAGE = 12;

/** Whatever needs a fleet dispatcher now, in one list. */
export function FleetAttention(given: Omit<AttentionSources, "visits" | "questions">) {
  // Visits and questions are left out of the props because the component reads them itself.
  const { text } = useTheme();
  // One moment is shared by the filtering and the texts, so that they agree on what is late.
  const now = useMinute();
  const { user } = useSession();
  const dispatches = user?.role === "DISPATCHER" || user?.role === "ADMIN";
  // For other roles the query is disabled and the default keeps the list empty, so the code below
  // needs no check of the role.
  const { data: visits = [] } = useQuery({ ...overdueReplies(), enabled: dispatches });
  const { data: questions = [] } = useQuery({ ...clarificationQueue(), enabled: dispatches });
  const own = user?.fleetBranchName;
  // Starts with the user's own branch, if there is one. This is only the first value: a later
  // change of the user's branch does not move the filter.
  const [choice, setChoice] = useState<AttentionChoice>({
    branch: own ? branchKey(own) : "",
    kind: "",
    filter: "all",
  });
  const [shown, setShown] = useState(PAGE);
  // A single state for both dialogs, so they can't be open together.
  const [picker, setPicker] = useState<"branch" | "kind" | null>(null);
  // Takes only what changes and keeps the other filters. The page goes back to its first size, as
  // a length unfolded for the old filter means nothing for the new one, and the dialog closes
  // because a choice ends it.
  const choose = (change: Partial<AttentionChoice>) => {
    setChoice({ ...choice, ...change });
    setShown(PAGE);
    setPicker(null);
  };

  // The branch button and dialog below show `list.branch`, the one that the list settled on, and
  // not `choice.branch`, which may name a branch missing from the overview.
  const list = attentionList({ ...given, visits, questions }, choice, now);
  const branches = branchOptions(given.branches);
  // A value without an option gives an empty label instead of failing.
  const labelOf = (options: readonly { value: string; label: string }[], value: string) =>
    options.find((option) => option.value === value)?.label ?? "";
  // Four of the lists are cut at the same `shown`, while handovers are drawn in full. With a list
  // length of 30 the button first says 18, and a tap raises the limit from 12 to 24. Events are
  // keyed by kind and source together, since a source id alone need not tell two events apart.
  return (
    <Section title="Требует внимания">
      <SideBySide buttons>
        {given.branches.length > 0 && (
          <PrimaryButton
            secondary
            title={labelOf(branches, list.branch)}
            onPress={() => setPicker("branch")}
          />
        )}
        {list.hasKinds && (
          <PrimaryButton
            secondary
            title={labelOf(KIND_OPTIONS, choice.kind)}
            onPress={() => setPicker("kind")}
          />
        )}
      </SideBySide>
      <Entries of={list.questions.slice(0, shown)}>{(item) => <LinkLines {...questionLink(item)} />}</Entries>
      <Entries of={list.visits.slice(0, shown)}>{(visit) => <LinkLines {...visitLink(visit)} />}</Entries>
      <Entries of={list.handovers}>{(handover) => <LinkLines {...handoverLink(handover, now)} />}</Entries>
      <Entries of={list.repairChecks.slice(0, shown)}>
        {(check) => (
          <Group>
            <Lines of={repairCheckLines(check, now)} />
            <Lines across belowText of={repairCheckLinks(check)} />
          </Group>
        )}
      </Entries>
      {list.hasFilters && (
        <View role="radiogroup" style={styles.filters}>
          {FLEET_ATTENTION_FILTERS.choices.map(({ value, label }) => (
            <Chip
              key={value}
              role="radio"
              label={`${label} · ${list.counts[value]}`}
              selected={value === choice.filter}
              onPress={() => choose({ filter: value })}
            />
          ))}
        </View>
      )}
      {list.empty && <Text style={text.secondary}>{list.empty}</Text>}
      <Entries of={list.events.slice(0, shown)} by={(item) => `${item.kind}/${item.sourceId}`}>
        {(item) => <AttentionEvent item={item} now={now} dispatches={dispatches} />}
      </Entries>
      {list.length > shown && (
        <PrimaryButton
          secondary
          title={`Показать ещё · ${list.length - shown}`}
          onPress={() => setShown(shown + PAGE)}
        />
      )}
      {picker === "branch" && (
        <OptionsDialog
          title="Выберите филиал"
          value={list.branch}
          options={branches}
          choose={(branch) => choose({ branch })}
          close={() => setPicker(null)}
        />
      )}
      {picker === "kind" && (
        <OptionsDialog
          title="Выберите тип события"
          value={choice.kind}
          options={KIND_OPTIONS}
          choose={(kind) => choose({ kind })}
          close={() => setPicker(null)}
        />
      )}
    </Section>
  );
}

/**
 * Chips carry counts, so their widths vary; wrapping moves those that don't fit to the next row.
 */
const styles = StyleSheet.create({
  filters: { flexDirection: "row", flexWrap: "wrap", gap: spacing.sm },
});
