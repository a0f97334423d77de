/*
 * Loads the cost plan of a request and sets it against the estimate being typed. The costs come
 * from a query, while `net` and `lines` come from the caller, so each new render works out the
 * margin from the current input.
 */
import { useQuery } from "@tanstack/react-query";
import { estimatePlanMargin } from "@/finance/repairCosts";
import { Lines } from "@/ui/Lines";
import { Loaded } from "@/ui/Loaded";
import { Section } from "@/ui/Section";
import type { EstimateLine } from "../estimateRecords";
import { repairCosts } from "../queries";
import { planLines } from "./estimateForm";

interface Props {
  /** The request's. */
  id: string;
  /** Without VAT. */
  net: number;
  /**
   * Only finished lines, as `estimateLines` gives them.
   */
  lines: readonly EstimateLine[];
}

export function PlannedMargin({ id, net, lines }: Props) {
  const costs = useQuery(repairCosts(id));
  return (
    <Section title="Плановая маржа">
      <Loaded of={costs} wait="Загрузка плана затрат…" retryTells retry="Повторить загрузку плана">
        {({ inputs, effectiveHourlyRate }) => (
          <Lines of={planLines(estimatePlanMargin(net, lines, inputs, effectiveHourlyRate))} />
        )}
      </Loaded>
    </Section>
  );
}
