import { at } from "@/core/at";
import { read } from "@/core/read";
import type { Intake } from "@/model/requests/intakes";

export const intakes = () => read<Intake[]>(["intakes"], at("intakes"));

export interface AttachOption {
  id: string;
  number: string;
  title: string;
}

/** The open requests of the machine that a message may belong to. */
export const attachOptions = (intakeId: string) =>
  read<AttachOption[]>(["intakes", intakeId, "attach-options"], at("intakes", intakeId, "attach-options"));
