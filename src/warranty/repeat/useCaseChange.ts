import { taken } from "@/core/taken";
import type { WarrantyCase } from "@/model/warranty/repeatRecords";
import { type Change, type ChangeOptions, useChange } from "@/ui/useChange";
import { useFormVersion } from "@/ui/useFormVersion";
import type { CaseSource } from "./caseQueries";

type Context = Parameters<ChangeOptions<unknown, unknown>["send"]>[1];

interface CaseChange<Input> extends Pick<ChangeOptions<Input, unknown>, "refresh" | "done"> {
  /** `version`: of the case as this form knows it. */
  send(input: Input, context: Context): Promise<unknown>;
  /** What the form sends, as the case has it: the other side may change the rest meanwhile. */
  sent(now: WarrantyCase): unknown;
  /** Whether the case shows it. */
  shows(now: WarrantyCase, input: Input, before?: WarrantyCase): boolean;
  /** Names what once more would add a second one of. */
  adds?: string;
  /** Where the case's own version is not the one that counts. */
  versionIn?(now: WarrantyCase): string | undefined;
  isTyped?: boolean;
}

const caseVersion = ({ version }: WarrantyCase) => version;

/** A change of a case on which a service and its customer work at the same time. */
export function useCaseChange<Data, Input = void>(
  { shown, all, caseIn }: CaseSource<Data>,
  options: CaseChange<Input>,
): Change<Input> {
  const { send, sent, shows, adds, versionIn = caseVersion, isTyped, ...rest } = options;
  const withVersion = useFormVersion(
    shown,
    (data) => {
      const now = caseIn(data);
      return { version: now && versionIn(now), sent: now && sent(now) };
    },
    isTyped,
  );
  return useChange<Input>({
    ...rest,
    send: (input, context) => withVersion((version) => send(input, { ...context, version })),
    taken: (input) => ({
      ...taken(all, (data, earlier) => {
        const now = caseIn(data);
        const before = earlier && caseIn(earlier);
        const isNew = now && versionIn(now) !== (before && versionIn(before));
        return isNew && shows(now, input, before) ? true : undefined;
      }),
      ...(adds && { adds: { name: adds } }),
    }),
    refresh: [["requests"], ...(rest.refresh ?? [])],
    refused: "here",
  });
}
