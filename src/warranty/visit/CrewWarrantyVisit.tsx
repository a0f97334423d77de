import { useQuery } from "@tanstack/react-query";
import { becomes } from "@/core/taken";
import { Section } from "@/ui/Section";
import { crewWarrantyVisit, crewWorkPath } from "../warrantyVisit";
import { MoveAnswer, MoveInfo } from "./MoveAnswer";

interface Props {
  /** The crew's own request. */
  id: string;
  enabled: boolean;
}

/** To a crew from outside: the new time of the visit that it makes for a service. */
export function CrewWarrantyVisit({ id, enabled }: Props) {
  const query = crewWarrantyVisit(id);
  const { data } = useQuery({ ...query, enabled });
  if (!enabled || !data?.move) return null;
  const { move, canAnswerMove, version } = data;
  return (
    <Section title="Перенос гарантийного выезда" awaits={canAnswerMove}>
      <MoveInfo move={move} />
      {canAnswerMove && (
        <MoveAnswer
          path={crewWorkPath(id)}
          version={version}
          party="CREW"
          becomes={(is) => becomes(query, is)}
        />
      )}
    </Section>
  );
}
