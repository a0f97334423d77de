/*
 * Lists the work templates that fit a machine and reports the one tapped. It changes nothing
 * itself: the owner keeps the value and closes the picker, after a pick as well as on "Закрыть". A
 * failed load and an empty list have separate texts, so a lost connection does not look like a
 * company without templates.
 */
import { useQuery } from "@tanstack/react-query";
import type { WorkType } from "@/model/templates/templates";
import { templatesForMachine } from "@/model/templates/workTypes";
import { formatNumber } from "@/model/text/numbers";
import { dots } from "@/model/text/texts";
import { Group } from "@/ui/Group";
import { Loaded } from "@/ui/Loaded";
import { OptionRow } from "@/ui/OptionRow";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { SideBySide } from "@/ui/SideBySide";
import { Spinner } from "@/ui/Spinner";
import { activeWorkTypes } from "../templates/queries";

interface Props {
  /** Maker and model. */
  machine: string;
  /**
   * The template now on the draft, or null. It marks the selected row, and "Без шаблона" is
   * offered only when there is one.
   */
  value: WorkType | null;
  /**
   * Null takes the present template off.
   */
  onPick(template: WorkType | null): void;
  onClose(): void;
}

/** The company's typical works for a machine. */
export function TemplatePicker({ machine, value, onPick, onClose }: Props) {
  // `select` filters after the cache, so the entry keeps the company's whole list and another
  // machine needs no request of its own. The match is made on the maker and model text, which must
  // be given in the form `templatesForMachine` expects.
  const templates = useQuery({ ...activeWorkTypes(), select: (all) => templatesForMachine(all, machine) });
  return (
    <>
      <Loaded
        of={templates}
        wait={<Spinner />}
        failed="Нет связи — шаблоны не загрузились"
        empty="Для этой машины шаблонов нет — их ведут в веб-кабинете, «Типовые работы»."
      >
        {(fitting) => (
          <Group gap="sm">
            {fitting.map((template) => (
              <OptionRow
                key={template.id}
                title={template.name}
                subtitle={dots(
                  `${formatNumber(template.hours)} н·ч`,
                  template.checklist.length > 0 && `шагов ${template.checklist.length}`,
                  template.parts.length > 0 && `запчастей ${template.parts.length}`,
                )}
                selected={template.id === value?.id}
                onPress={() => onPick(template)}
              />
            ))}
          </Group>
        )}
      </Loaded>
      <SideBySide buttons>
        {value && <PrimaryButton secondary title="Без шаблона" onPress={() => onPick(null)} />}
        <PrimaryButton secondary title="Закрыть" onPress={onClose} />
      </SideBySide>
    </>
  );
}
