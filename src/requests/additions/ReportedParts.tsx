import type { RequestPart } from "@/model/requests/requestDetail";
import { PrimaryButton } from "@/ui/PrimaryButton";

interface Props {
  parts: readonly RequestPart[];
  add(part: RequestPart): void;
}

/** The parts of the engineer's report, each to be taken over into the addition. */
export const ReportedParts = ({ parts, add }: Props) =>
  parts.map((part) => (
    <PrimaryButton key={part.id} secondary title={`Из отчёта: ${part.name}`} onPress={() => add(part)} />
  ));
