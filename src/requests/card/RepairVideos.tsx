/*
 * Shows the request's repair media and decides who may change them: adding takes the assignee
 * during active work, deleting takes the file's creator until the request is CLOSED. record and
 * filesOf point to the query and the field that hold the files.
 */
import { Section } from "@/ui/Section";
import { requestDetail } from "../queries";
import { RepairMediaSection } from "../repairMedia/RepairMediaSection";
import type { CardView } from "./cardView";

/** What the engineer films of his work. */
export function RepairVideos({
  request: { id, status, repairMedia },
  user,
  isAssignee,
  activeWork,
}: CardView) {
  return (
    <Section title="Видео работ">
      <RepairMediaSection
        requestId={id}
        files={repairMedia}
        canAdd={isAssignee && activeWork}
        canDelete={({ createdById }) => createdById === user.id && status !== "CLOSED"}
        record={requestDetail(id)}
        filesOf={(request) => request.repairMedia}
      />
    </Section>
  );
}
