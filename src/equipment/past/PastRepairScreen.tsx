/*
 * Collects the facts of an old repair and its scans, then saves them in two steps. The form's text
 * goes through pastRepairBody into the save change; its result, which carries the id and number of
 * the new record, starts the attach change, which uploads the scans to that record. The order
 * matters, because the upload path contains the id. Scans live in their own state beside the form,
 * and the screen is left only after the uploads have been tried.
 */
import { useQuery } from "@tanstack/react-query";
import { useLocalSearchParams } from "expo-router";
import { useState } from "react";
import { Text } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { appears } from "@/core/taken";
import { tell } from "@/device/dialogs";
import { sendEach } from "@/media/sendEach";
import { sendPhoto } from "@/media/uploadPicked";
import { PAST_REPAIR_TYPES } from "@/model/equipment/pastRepairTypes";
import { ARCHIVE_FILES_MAX } from "@/model/requests/archiveKinds";
import { REQUEST_TYPE_LABELS } from "@/model/requests/requestCodes";
import { readDay } from "@/model/time/dateInput";
import { DateField } from "@/ui/DateField";
import { FormChoice } from "@/ui/FormChoice";
import { FormField } from "@/ui/FormField";
import { FormScreen } from "@/ui/FormScreen";
import { useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { useLeave } from "@/ui/useLeave";
import { equipmentHistory } from "../card/cardQueries";
import type { EquipmentHistoryRow } from "../card/historyRecords";
import { engineHoursError } from "../engineHoursError";
import { PastRepairScans, type Scan } from "./PastRepairScans";
import { PastRepairSites } from "./PastRepairSites";
import {
  isSaved,
  type PastRepairBody,
  pastRepairBody,
  pastRepairLacks,
  sitesOfClient,
} from "./pastRepairRules";
import { sitesForPastRepair } from "./sitesForPastRepair";

const TYPES = PAST_REPAIR_TYPES.map((value) => ({ value, label: REQUEST_TYPE_LABELS[value] }));
/**
 * The names of the form's fields except type, which is picked from a fixed list and starts as
 * REPAIR.
 */
const FIELDS = ["date", "report", "problem", "siteId", "engineHours", "executor", "parts"];

/**
 * What the second step needs of a saved repair: the id addresses the uploads, the number goes into
 * the closing message.
 */
type PastRepair = Pick<EquipmentHistoryRow, "id" | "number">;

/** Records a repair that was done on paper, before the machine came to the platform. */
export function PastRepairScreen() {
  const { text } = useTheme();
  const leave = useLeave();
  // Without a client the id becomes an empty string, which sitesOfClient matches with sites that
  // have no client of their own.
  const { equipmentId, clientId = "" } = useLocalSearchParams<{ equipmentId: string; clientId?: string }>();
  const sites = useQuery(sitesForPastRepair(clientId));
  // Undefined until the sites are read, which differs from an empty list: until then the form gets
  // no lacks rule, and pastRepairBody works with an empty list, so it gives null unless a site was
  // chosen.
  const offered = sites.data && sitesOfClient(sites.data, clientId);
  const [scans, setScans] = useState<readonly Scan[]>([]);
  const form = useForm({
    date: "",
    type: "REPAIR",
    report: "",
    problem: "",
    siteId: "",
    engineHours: "",
    executor: "",
    parts: "",
  });
  // Apart from the repair, so that they also go when its answer was lost.
  const attach = useChange({
    // Takes the saved repair as its input and resolves to the number of scans that failed, so a
    // failed upload reaches done as a count and not as a refusal of the repair.
    send: ({ id }: PastRepair, { user }) => sendScans(id, scans, user),
    taken: "repeatable",
    refresh: [equipmentHistory(equipmentId).queryKey],
    // The repair exists by now, so the screen closes even when some scans failed. With 2 of 5
    // failed the message says so and points to the web for the rest; with 0 it tells where the
    // record is found.
    done: (failed, { number }) => {
      tell(
        `Ремонт ${number} добавлен`,
        failed === 0
          ? "Запись — в истории машины с пометкой «до КАЛВОР»"
          : `${failed} из ${scans.length} снимков не загрузились — приложите их в вебе у записи`,
      );
      leave();
    },
  });
  const save = useChange<PastRepairBody, PastRepair>({
    // The key goes along with the request, so that a repeated send can be recognised as the same
    // repair and not recorded twice.
    send: (body, { key }) =>
      api(at("equipment", equipmentId, "past-repairs"), { method: "POST", body, idempotencyKey: key }),
    // When the answer is lost, the machine's history is searched for a row that isSaved matches
    // with the sent body: same day, type, report and engine hours.
    taken: (body) =>
      appears(
        "repair",
        equipmentHistory(equipmentId),
        ({ requests }) => requests,
        (row) => isSaved(row, body),
      ),
    fields: FIELDS,
    refused: ["Не сохранено", "Проверьте связь"],
    done: attach.run,
  });
  return (
    <FormScreen
      of={form}
      body={(typed) => pastRepairBody(typed, offered ?? [])}
      lacks={offered && ((typed) => pastRepairLacks(typed, offered))}
      change={{ ...save, busy: save.busy || attach.busy }}
      save="Сохранить"
    >
      <Text style={text.secondary}>
        Работы, сделанные до КАЛВОР: запись попадёт в историю машины с пометкой «до КАЛВОР». Снимите бумажный
        акт и заказ-наряд.
      </Text>
      <DateField
        of={form}
        name="date"
        label="Дата работ"
        placeholder="15.06.2022"
        error={({ date }) => (readDay(date) === undefined ? "Формат: 15.06.2022" : undefined)}
      />
      <FormChoice of={form} name="type" label="Вид работ" options={TYPES} />
      <FormField of={form} name="report" label="Что сделано" multiline />
      <FormField of={form} name="problem" label="Неисправность — необязательно" />
      <PastRepairSites of={form} offered={offered} failed={sites.isError} />
      <FormField
        of={form}
        name="engineHours"
        label="Моточасы — необязательно"
        keyboardType="number-pad"
        error={engineHoursError}
      />
      <FormField of={form} name="executor" label="Исполнитель — сервис или мастер" />
      <FormField
        of={form}
        name="parts"
        label="Запчасти — через точку с запятой"
        placeholder="Фильтр масляный 2 шт; Масло 18 л"
      />
      <PastRepairScans scans={scans} onChange={setScans} max={ARCHIVE_FILES_MAX} />
    </FormScreen>
  );
}

/** Gives how many did not arrive: the repair itself is saved by then. */
async function sendScans(requestId: string, scans: readonly Scan[], by: string | undefined): Promise<number> {
  const path = at("requests", requestId, "archive-files");
  // Each scan goes out as its own upload with its kind as a form field; what comes back are the
  // ones that failed, and only their number is passed on.
  const failed = await sendEach(
    scans,
    ({ kind, photo }, user) => sendPhoto(path, photo, { fields: { kind }, name: "scan", user }),
    by,
  );
  return failed.length;
}
