/*
 * Draws a client with the state and expiry of his invitation, and a button for each step that
 * state allows. The steps run through a change owned by the parent, so this row keeps no state of
 * its own. Pressing the name opens the client's card.
 */
import type { Client } from "@/model/company/clientBodies";
import { PRIORITY_INVITATION_LABELS } from "@/model/exchange/exchange";
import { formatDate } from "@/model/time/dates";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { RecordRow } from "@/ui/RecordRow";
import type { Change } from "@/ui/useChange";
import { INVITATION_ACTION_LABELS, type InvitationAction, invitationActions } from "./invitationRules";
import { openClient } from "./openClient";

interface Props {
  client: Client;
  /** One step at a time, over all rows; nothing for who may only read. */
  change: Change<{ id: string; action: InvitationAction }> | null;
}

/** A client in the register of invitations. */
export function InvitationRow({ client, change }: Props) {
  const { id, name, priorityInvitationStatus: state, priorityInviteExpiresAt: until } = client;
  // Without a change there are no actions, hence no buttons.
  const actions = change ? invitationActions(state) : [];
  // With no actions the foot is false and not an empty list. As `busy` belongs to the shared
  // change, a step running for one client disables the buttons of every row.
  return (
    <RecordRow
      foot={
        actions.length > 0 &&
        actions.map((action) => (
          <PrimaryButton
            key={action}
            secondary
            title={INVITATION_ACTION_LABELS[action]}
            disabled={change?.busy}
            onPress={() => change?.run({ id, action })}
          />
        ))
      }
    >
      <Lines
        of={[
          { text: name, press: () => openClient(id) },
          !!state && { text: PRIORITY_INVITATION_LABELS[state], kind: "secondary" },
          !!until && { text: `До ${formatDate(until)}`, kind: "caption" },
        ]}
      />
    </RecordRow>
  );
}
