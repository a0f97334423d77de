import { useQuery } from "@tanstack/react-query";
import { Section } from "@/ui/Section";
import { claimWarrantyVisit } from "../warrantyVisit";
import { VisitCard } from "./VisitCard";
import { factorySide } from "./visitSides";

/** The visit of a claim, as the factory that got the claim agrees to it. */
export function FactoryWarrantyVisit({ id }: { id: string }) {
  const { data: visit } = useQuery(claimWarrantyVisit(id));
  if (!visit) return null;
  const { canDecideClaim, canAnswer, canAnswerMove } = visit;
  return (
    <Section title="Согласование гарантийного выезда" awaits={canDecideClaim || canAnswer || canAnswerMove}>
      <VisitCard visit={visit} side={factorySide(id)} />
    </Section>
  );
}
