/*
 * Shows one handed-over shift, briefly in a branch's list or in full on its own screen; whether
 * detail is given decides which. Both forms show its lines, the events at the time of the handover
 * and, where the record allows it, the button to acknowledge it. The full form adds the former
 * recipients, a way to replace the present one and what has changed since, while the brief one
 * links to the screen.
 */
import { router } from "expo-router";
import { Text } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { becomes } from "@/core/taken";
import { Failure } from "@/ui/Failure";
import { Fold } from "@/ui/Fold";
import { Group } from "@/ui/Group";
import { Lines } from "@/ui/Lines";
import { type Linked, LinkLines } from "@/ui/LinkLines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { useMinute } from "@/ui/useMinute";
import type { AskedBranch } from "../branches";
import { HANDOVER_NOTICES, handoverDetail, handovers } from "./handoverQueries";
import type { FleetHandoverDetail, FleetHandoverItem } from "./handoverRecords";
import { changesSince, handoverLines, recipientChangeLines, snapshotLinks } from "./handoverRules";
import { ReplaceRecipient } from "./ReplaceRecipient";

interface Props {
  /**
   * On the handover's own screen this is the same record as detail.
   */
  item: FleetHandoverItem;
  /** For which the list was asked in which it stands. */
  branch?: AskedBranch;
  /** On the handover's own screen. */
  detail?: FleetHandoverDetail;
}

/**
 * Serves items of the list and the detail alike, as both carry acknowledgedAt.
 */
const isAcknowledged = ({ acknowledgedAt }: FleetHandoverItem) => acknowledgedAt !== null;

/** A shift that was handed over: to whom, with what, and whether he has read it. */
export function HandoverCard({ item, branch = null, detail }: Props) {
  // The right to acknowledge is read from the record, not worked out here, so the button goes once
  // a refreshed record withdraws it.
  const { id, snapshot, canAcknowledge } = item;
  const acknowledge = useChange({
    send: () => api(at("fleet", "handovers", id, "acknowledge"), { method: "PUT" }),
    // The acknowledgement is looked for in the query that the card was drawn from: the detail on
    // its own screen, else the list of the same branch. With another branch the list might not
    // hold this id, and the change would seem not to have been taken.
    taken: () =>
      detail
        ? becomes(handoverDetail(id), isAcknowledged)
        : becomes(handovers(branch), ({ items }) =>
            items.some((one) => one.id === id && isAcknowledged(one)),
          ),
    refresh: [["fleet"], HANDOVER_NOTICES],
    refused: "here",
  });
  // useMinute is a hook called inside the markup. It stands before the conditions and has to stay
  // outside them, or the order of hooks would differ between renders.
  return (
    <>
      <Lines of={handoverLines(item, useMinute())} />
      {detail && detail.recipientChanges.length > 0 && (
        <Group>
          <Heading text="История получателей" />
          <Lines of={recipientChangeLines(detail)} />
        </Group>
      )}
      {detail?.ackDueAt && detail.replacementCandidates.length > 0 && (
        <ReplaceRecipient id={id} dueAt={detail.ackDueAt} candidates={detail.replacementCandidates} />
      )}
      {!detail && (
        <PrimaryButton
          secondary
          title="Открыть передачу"
          onPress={() => router.push(`/fleet-handovers/${id}`)}
        />
      )}
      <Fold title={`События на момент передачи · ${snapshot.length}`}>
        <Events of={snapshotLinks(item)} />
      </Fold>
      {detail && <ChangesSince detail={detail} />}
      <Failure of={[acknowledge]} />
      {canAcknowledge && (
        <PrimaryButton title="Подтвердить ознакомление" busy={acknowledge.busy} onPress={acknowledge.run} />
      )}
    </>
  );
}

function ChangesSince({ detail }: { detail: FleetHandoverDetail }) {
  const { text } = useTheme();
  // The titles serve as keys below, so changesSince has to give each group a title of its own.
  // When there are no groups, the heading stays and a note says so.
  const changes = changesSince(detail);
  return (
    <>
      <Heading text="Что изменилось после передачи" />
      {changes.length === 0 && <Text style={text.secondary}>Изменений пока нет.</Text>}
      {changes.map(({ title, events }) => (
        <Group key={title}>
          <Text style={text.label}>{title}</Text>
          <Events of={events} />
        </Group>
      ))}
    </>
  );
}

function Events({ of: events }: { of: readonly Linked[] }) {
  return (
    <Group gap="sm">
      {events.map((event, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: two events of a kind may be about the same request
        <LinkLines key={index} {...event} />
      ))}
    </Group>
  );
}

/**
 * The prop is renamed because text in here means the styles of the theme.
 */
function Heading({ text: heading }: { text: string }) {
  const { text, tone } = useTheme();
  return (
    <Text role="heading" style={[text.body, tone.paper]}>
      {heading}
    </Text>
  );
}
