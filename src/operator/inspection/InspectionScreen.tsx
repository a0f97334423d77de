/*
 * Collects an operator's answers about a machine and sends them, then tells which of three
 * outcomes came of it. The answers live in the form store as strings and the photos beside it in
 * component state; the body callback joins both with the machine into what sendInspection gets.
 * The count of failed points is derived from the form, and it sets the button's text and opens the
 * question about standing and the photo picker.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { StyleSheet, Text, View } from "react-native";
import { useSession } from "@/core/session";
import { taken } from "@/core/taken";
import { tell } from "@/device/dialogs";
import { PickedPhotos } from "@/media/PickedPhotos";
import { removeTemporary } from "@/media/removeTemporary";
import type { PickedPhoto } from "@/media/takePhoto";
import { OPERATOR_REPORT_MAX_PHOTOS } from "@/model/operator/reportLimits";
import { Banner } from "@/ui/Banner";
import { FormChoice } from "@/ui/FormChoice";
import { FormField } from "@/ui/FormField";
import { FormScreen } from "@/ui/FormScreen";
import type { FormStore } from "@/ui/formStore";
import { Lines } from "@/ui/Lines";
import { radius, spacing, useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { useLeave } from "@/ui/useLeave";
import { useRule } from "@/ui/useRule";
import type { OperatorMachine } from "../operatorRecords";
import { operatorMachines } from "../queries";
import { useMachineParams } from "../useMachineParams";
import {
  countFailed,
  IN_ORDER,
  type InspectionField,
  inspectionLacks,
  inspectionOf,
  newInspection,
} from "./inspectionForm";
import { inspectionHead, inspections } from "./inspectionQueries";
import { INSPECTION_ITEMS, type InspectionCode, remarks } from "./inspectionRules";
import { type InspectionOutcome, type NewInspection, sendInspection } from "./sendInspection";

/**
 * Typed as a Record over the outcomes, so a new outcome without its title and text doesn't
 * compile.
 */
const TOLD: Record<InspectionOutcome, readonly [title: string, text: string]> = {
  clean: ["Осмотр отмечен", "Хорошей смены"],
  reported: ["Осмотр отмечен", "Замечания ушли диспетчеру парка сообщением о поломке"],
  kept: [
    "Нет связи — замечания сохранены",
    "Они уйдут диспетчеру парка сообщением о поломке, когда появится сеть",
  ],
};

/**
 * The form holds strings, so the answer is "yes" or "no" here and becomes a boolean in
 * inspectionOf.
 */
const MACHINE_DOWN = [
  { value: "no", label: "Работает" },
  { value: "yes", label: "Стоит" },
];

/** What an operator looks at before his shift. */
export function InspectionScreen() {
  const userId = useSession().user?.id;
  const { equipmentId, title } = useMachineParams();
  const leave = useLeave();
  const form = useForm<InspectionField>(newInspection());
  // With two points marked as not in order this is 2, and the button reads «Отправить замечания:
  // 2».
  const failed = useRule(form, countFailed);
  const [photos, setPhotos] = useState<PickedPhoto[]>([]);
  const send = useChange({
    send: async (inspection: NewInspection, { key }) =>
      userId ? sendInspection(inspection, userId, key) : "clean",
    // An inspection with remarks or without a machine is settled here without asking the server. A
    // clean one is looked up by the machine's inspection time.
    taken: ({ hasRemarks }) => {
      // Remarks are kept on the phone.
      if (hasRemarks || !equipmentId) return "onPhone";
      // Gives no time when the list is absent, lacks this machine or shows no inspection of it.
      const lastIn = (machines: OperatorMachine[] = []) =>
        machines.find(({ id }) => id === equipmentId)?.inspectedAt;
      // The time must be there now and differ from the one before. From none to 08:00 gives
      // "clean"; 08:00 in both lists gives undefined, so an earlier inspection isn't taken for
      // this one.
      return taken(operatorMachines(), (now, before) =>
        lastIn(now) && lastIn(now) !== lastIn(before) ? "clean" : undefined,
      );
    },
    refresh: [["operator"], ["equipment", "inspections"]],
    refused: ["Не отправлено", "Повторите"],
    unanswered: ["Не отправлено", "Нет связи — отметьте осмотр, когда появится сеть"],
    done: async (outcome) => {
      // Not awaited, so the alert doesn't wait for the files to be removed.
      for (const { uri } of photos) void removeTemporary(uri);
      await tell(...TOLD[outcome]);
      leave();
    },
  });
  return (
    <FormScreen
      of={form}
      body={(typed) => {
        // Null while a failed point lacks its note; the body is then null too, so there is no
        // inspection to send.
        const inspection = inspectionOf(typed);
        // Photos picked before the remarks were withdrawn are still in this state though the
        // picker is hidden. sendOrKeep attaches none when hasRemarks is false.
        return inspection && { ...inspection, equipmentId, machine: title, photos };
      }}
      lacks={inspectionLacks}
      // Sent or kept it must not go again while its alert is open.
      change={{ ...send, busy: send.busy || send.ok }}
      save={failed > 0 ? `Отправить замечания: ${failed}` : "Всё в порядке — отметить"}
    >
      <Lines
        of={[
          { text: title, kind: "heading" },
          "Проверьте машину перед сменой. Что-то не так — отметьте «Не в порядке» и напишите что.",
        ]}
      />
      {equipmentId && <LastRemarks equipmentId={equipmentId} />}
      {INSPECTION_ITEMS.map((item) => (
        <Item key={item.code} of={form} {...item} />
      ))}
      {failed > 0 && (
        <>
          <FormChoice of={form} name="down" label="Машина стоит?" options={MACHINE_DOWN} />
          <PickedPhotos
            photos={photos}
            onChange={setPhotos}
            limit={OPERATOR_REPORT_MAX_PHOTOS}
            label="Фото замечаний"
          />
        </>
      )}
    </FormScreen>
  );
}

/** What the last operator found, unless all was in order. */
function LastRemarks({ equipmentId }: { equipmentId: string }) {
  const last = useQuery(inspections(equipmentId)).data?.[0];
  // Data that hasn't loaded, an empty list and zero issues all end here, so the banner needs no
  // waiting or error state.
  if (!last?.issues) return null;
  return (
    <Banner tone="warn" body={`Прошлый осмотр ${inspectionHead(last)}`}>
      <Lines of={remarks(last.items)} />
    </Banner>
  );
}

interface ItemProps {
  of: FormStore<InspectionField>;
  code: InspectionCode;
  label: string;
}

/**
 * One point owns two form fields named after its code: LEAKS writes to "LEAKS" and "LEAKS-note". A
 * note typed before the point was set back to "ok" isn't sent, because answersOf leaves it out.
 */
function Item({ of: form, code, label }: ItemProps) {
  const { colors, text } = useTheme();
  // The same test as in answersOf, so the border, the note field and the count of failed points
  // agree.
  const isFailed = useRule(form, (typed) => typed[code] !== "ok");
  return (
    <View style={[styles.item, { borderColor: isFailed ? colors.warn : colors.iron }]}>
      <Text style={text.body}>{label}</Text>
      <FormChoice of={form} name={code} spoken={label} options={IN_ORDER} />
      {isFailed && (
        <FormField of={form} name={`${code}-note`} label="Что не так" placeholder="Подтекает под стрелой" />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  item: { gap: spacing.sm, padding: spacing.md, borderWidth: 1, borderRadius: radius.md },
});
