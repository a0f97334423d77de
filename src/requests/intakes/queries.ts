import { at } from "@/core/at";
import { read } from "@/core/read";
import { becomes } from "@/core/taken";
import type { Intake } from "@/model/requests/intakes";

export const intakes = () => read<Intake[]>(["intakes"], at("intakes"));

/** How it shows what has become of a message: the next one slides into its place. */
export const handled = (intakeId: string, how: (intake: Intake) => boolean) => ({
  ...becomes(intakes(), (all) => all.some((intake) => intake.id === intakeId && how(intake))),
  removes: true as const,
});

export interface AttachOption {
  id: string;
  number: string;
  title: string;
}

/** The open requests of the machine that a message may belong to. */
export const attachOptions = (intakeId: string) =>
  read<AttachOption[]>(["intakes", intakeId, "attach-options"], at("intakes", intakeId, "attach-options"));
