import { useQueryClient } from "@tanstack/react-query";
import { RepairMediaSection } from "@/media/RepairMediaSection";
import { Section } from "@/ui/Section";
import { requestDetail } from "../queries";
import type { CardView } from "./cardView";

/** What the engineer films of his work. */
export function RepairVideos({
  request: { id, status, repairMedia },
  user,
  isAssignee,
  activeWork,
}: CardView) {
  const queries = useQueryClient();
  return (
    <Section title="Видео работ">
      <RepairMediaSection
        requestId={id}
        files={repairMedia}
        canAdd={isAssignee && activeWork}
        canDelete={({ createdById }) => createdById === user.id && status !== "CLOSED"}
        onChanged={() => void queries.invalidateQueries({ queryKey: requestDetail(id).queryKey })}
      />
    </Section>
  );
}
