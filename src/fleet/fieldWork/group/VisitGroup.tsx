/*
 * Puts together what can be done about a shared visit: reading its requests, confirming it,
 * reporting a blocked machine and joining more requests. Each part has its own permission, and the
 * first three also need a group to exist. Confirming sends the group's id with a version that is
 * tied to the agreed window and the requests in the group.
 */
import { api } from "@/core/api";
import { becomes } from "@/core/taken";
import { Failure } from "@/ui/Failure";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { useChange } from "@/ui/useChange";
import { type FleetFieldWork, fleetFieldWork, TOUCHED_BY_FIELD_WORK } from "../queries";
import { useVisitVersion } from "../useVisitVersion";
import { agreedWindow } from "../visit/windowRules";
import { GroupProposal } from "./GroupProposal";
import { groupPath } from "./groupQueries";
import { groupLines } from "./groupRules";
import { MachineBlock } from "./MachineBlock";

interface Props {
  /** The request's. */
  id: string;
  work: FleetFieldWork;
}

/** One visit of an engineer for several requests on the same site. */
export function VisitGroup({ id, work: { visitGroup: group, canGroupVisit } }: Props) {
  // Where there is no group yet, only the proposal can appear, as its permission comes from the
  // work and not from the group.
  return (
    <Section title="Общий выезд">
      {group && <Lines of={groupLines(group, id)} />}
      {group?.canConfirm && <ConfirmGroup id={id} groupId={group.id} />}
      {group?.canReportBlock && <MachineBlock id={id} reason={group.blockReason} />}
      {canGroupVisit && <GroupProposal id={id} />}
    </Section>
  );
}

function ConfirmGroup({ id, groupId }: { id: string; groupId: string }) {
  // These are the things a confirmation agrees to: when the visit is and which requests it covers.
  // The last argument is a constant false, as there is no form here that could be open.
  const withVersion = useVisitVersion(
    id,
    (work) => [agreedWindow(work), work.visitGroup?.requests.map((request) => request.id)],
    false,
  );
  const confirm = useChange<void, unknown>({
    send: () =>
      withVersion((previousVersion) =>
        api(groupPath(id, "confirm"), { method: "POST", body: { groupId, previousVersion } }),
      ),
    // The confirmation is read from the visit of this request, not from the group.
    taken: () => becomes(fleetFieldWork(id), ({ visit }) => !!visit?.confirmedAt),
    refresh: TOUCHED_BY_FIELD_WORK,
    refused: "here",
  });
  return (
    <>
      <PrimaryButton title="Подтвердить общий выезд" busy={confirm.busy} onPress={confirm.run} />
      <Failure of={[confirm]} />
    </>
  );
}
