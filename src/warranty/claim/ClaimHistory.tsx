/*
 * Draws a claim's events in reverse order and lets the user open the paper that came with one. The
 * event being opened is kept as the only state, and all the buttons of the list read it. The
 * wording of an event comes from `eventLines`, the file from `shareClaimAttachment`.
 */
import { useState } from "react";
import type { ClaimEvent, ClaimWork } from "@/model/warranty/claimRecords";
import { Entries } from "@/ui/Entries";
import { Group } from "@/ui/Group";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { shareClaimAttachment } from "./claimFiles";
import { eventLines } from "./claimRules";

interface Props {
  claimId: string;
  /** The oldest first. */
  events: readonly ClaimEvent[];
  /** Of a commercial repair. */
  work: ClaimWork | null;
  /** Read by who got the claim. */
  incoming?: boolean;
}

/** What has happened to a claim, the newest first, with the papers that came along. */
export function ClaimHistory({ claimId, events, work, incoming = false }: Props) {
  // Id of the event whose paper is being fetched: its button shows busy, and every other one is
  // disabled, so one paper is fetched at a time.
  const [loading, setLoading] = useState<string | null>(null);
  if (events.length === 0) return null;

  const open = async ({ id, document }: ClaimEvent) => {
    if (!document) return;
    setLoading(id);
    await shareClaimAttachment(claimId, id, document, incoming);
    setLoading(null);
  };

  // The list is copied before `reverse`, which turns an array round in place and would reorder the
  // caller's events.
  return (
    <Section title="История рекламации">
      <Entries of={[...events].reverse()}>
        {(event) => (
          <Group gap="sm">
            <Lines of={eventLines(event, work)} />
            {event.document && (
              <PrimaryButton
                secondary
                title={`Открыть ${event.document.name}`}
                busy={loading === event.id}
                disabled={loading !== null}
                onPress={() => open(event)}
              />
            )}
          </Group>
        )}
      </Entries>
    </Section>
  );
}
