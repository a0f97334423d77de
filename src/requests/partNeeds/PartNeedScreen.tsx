/*
 * Lets a user who may ask for parts on a request fill in rows, a comment and photos, and keeps
 * them on the phone as a step to be sent later. The request is loaded first, and the form appears
 * only if the rules allow this user to ask. On sending, the input is checked, the photos are
 * copied, the step is kept, the user is told and the form is left, in that order. A failure at one
 * point stops what follows it.
 */
import { useQuery } from "@tanstack/react-query";
import { useLocalSearchParams } from "expo-router";
import { useState } from "react";
import { Text } from "react-native";
import { useSession } from "@/core/session";
import { tell } from "@/device/dialogs";
import { PickedPhotos } from "@/media/PickedPhotos";
import type { PickedPhoto } from "@/media/takePhoto";
import type { SessionUser } from "@/model/account/sessionUser";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { AppError } from "@/model/server/errors";
import { PART_UNITS } from "@/parts/partUnits";
import { newStep } from "@/sync/queuedAction";
import { forgetPhoto, keepPhoto } from "@/sync/queueStorage";
import { Failure } from "@/ui/Failure";
import { FormChoice } from "@/ui/FormChoice";
import { FormField } from "@/ui/FormField";
import type { FormStore } from "@/ui/formStore";
import { Group } from "@/ui/Group";
import { Loaded } from "@/ui/Loaded";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { RowFrame } from "@/ui/RowFrame";
import { Screen } from "@/ui/Screen";
import { useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { useLeave } from "@/ui/useLeave";
import { useRowKeys, useRows } from "@/ui/useRows";
import { useKeepStep } from "../actionProvider";
import { requestDetail } from "../queries";
import {
  buildPartNeedBody,
  canAskParts,
  decidesAlone,
  emptyPartNeedRow,
  type PartNeedRow,
} from "./partNeedRules";
import { MAX_PART_NEED_PHOTOS } from "./partNeedStatuses";
import { partNeeds } from "./queries";

/** Where an engineer asks the dispatcher for parts, also without a network. */
export function PartNeedScreen() {
  const { text } = useTheme();
  const { id } = useLocalSearchParams<{ id: string }>();
  const { user } = useSession();
  const request = useQuery(requestDetail(id));
  return (
    <Screen loading={request}>
      <Loaded of={request} missing="Нет связи или заявка недоступна">
        {(data) =>
          user && canAskParts(data, user) ? (
            <PartNeedForm request={data} user={user} />
          ) : (
            <Text style={text.body}>Запчасти просит инженер, назначенный на заявку, пока работы идут.</Text>
          )
        }
      </Loaded>
    </Screen>
  );
}

/**
 * The button for adding a row is there up to 19 rows and goes away at 20.
 */
const MAX_ROWS = 20;

/**
 * Takes a loaded request and a signed-in user, both checked by the screen, so the code below needs
 * no null checks. Rows, comment and photos are held separately and come together when the form is
 * sent.
 */
function PartNeedForm({ request, user }: { request: RequestDetail; user: SessionUser }) {
  const { text } = useTheme();
  const form = useForm({ comment: "" });
  // The form starts with one empty row, and the last one left can't be removed, so there is always
  // a row to fill in.
  const rows = useRows([emptyPartNeedRow()]);
  // Keys belong to the rows and not to their places: after row 1 of 3 is removed, the other two
  // keep their fields and are merely titled 1 and 2.
  const keys = useRowKeys(rows);
  const [photos, setPhotos] = useState<PickedPhoto[]>([]);
  // Whoever decides alone has no dispatcher to wait for. This changes the wording of the form and
  // of the final message, while the step that is kept is built the same way.
  const isAlone = decidesAlone(user);
  const keep = useKeepStep();
  const leave = useLeave();
  const ask = useChange({
    send: async () => {
      const asked = buildPartNeedBody(rows.get().rows, form.get().comment);
      // Bad input stops here, before a step is made or a photo copied, so nothing has to be
      // undone.
      if (asked.error !== undefined) throw new AppError("VALIDATION_ERROR", asked.error);
      // The step comes before the photos because its id goes into the names of their copies.
      const step = newStep("PART_NEED", user.id, request, asked.body);
      // Copies must be complete before the step is queued, or it could go out naming files that
      // are not there.
      const files = await keepPhotos(step.id, photos);
      // Without photos the step has no `files` at all, rather than an empty list.
      await keep(files.length > 0 ? { ...step, files } : step);
      const leaves = files.length > 0 ? "запрос и фото уйдут сами" : "запрос уйдёт сам";
      const later = `Без связи ${leaves}, как только появится сеть`;
      // Reached once the step is kept, so the message is true without a network too. The form is
      // left after the dialog is done.
      await (isAlone
        ? tell("Запрос сохранён", later, "Понятно")
        : tell("Отправлено диспетчеру", `${later}. Решение диспетчера придёт уведомлением`, "Понятно"));
      leave();
    },
    taken: "onPhone",
    refresh: [partNeeds(request.id).queryKey],
    refused: ["here", "Не удалось сохранить фото на телефоне. Уберите фото или снимите заново"],
  });
  return (
    <>
      <Group>
        <Text style={text.mono}>{request.number}</Text>
        <Text style={text.body}>
          Что нужно для ремонта: наименование, артикул с таблички, если виден, и количество.
          {!isAlone && " Диспетчер выдаст со склада, закажет или запросит цены у поставщиков."}
        </Text>
      </Group>
      <Group gap="lg">
        {keys.map((key, index) => (
          <RowFrame
            key={key}
            title={`Позиция ${index + 1}`}
            spoken={`Убрать позицию ${index + 1}`}
            remove={keys.length > 1 ? () => rows.remove(key) : undefined}
          >
            <PartFields of={rows.row(key)} />
          </RowFrame>
        ))}
        {keys.length < MAX_ROWS && (
          <PrimaryButton secondary title="Добавить позицию" onPress={() => rows.add(emptyPartNeedRow())} />
        )}
      </Group>
      <FormField
        of={form}
        name="comment"
        label={isAlone ? "Комментарий" : "Комментарий диспетчеру"}
        placeholder="Течёт по штоку, без замены не закончить"
        hint="Необязательно"
        multiline
        numberOfLines={3}
      />
      <PickedPhotos
        photos={photos}
        onChange={setPhotos}
        limit={MAX_PART_NEED_PHOTOS}
        label="Фото таблички или старой детали — необязательно"
      />
      <Failure of={[ask]} />
      <PrimaryButton
        title={isAlone ? "Сохранить запрос" : "Отправить диспетчеру"}
        busy={ask.busy}
        onPress={ask.run}
      />
      <PrimaryButton secondary title="Отмена" disabled={ask.busy} onPress={leave} />
    </>
  );
}

/**
 * Built once for the module, as the choices are the same in all rows.
 */
const UNITS = PART_UNITS.map((unit) => ({ value: unit, label: unit }));

/**
 * Gets the store of a single row, so typing in one position leaves the others' values alone.
 */
const PartFields = ({ of: row }: { of: FormStore<keyof PartNeedRow> }) => (
  <>
    <FormField of={row} name="name" label="Наименование" placeholder="Ремкомплект гидроцилиндра ковша" />
    <FormField
      of={row}
      name="article"
      label="Артикул"
      placeholder="Если виден на детали"
      autoCapitalize="characters"
      hint="Необязательно"
    />
    <FormField of={row} name="quantity" label="Количество" keyboardType="decimal-pad" />
    <FormChoice snug of={row} name="unit" label="Единица" options={UNITS} />
  </>
);

/** Copies the photos to where they wait for the network. Without all of them nothing is sent. */
async function keepPhotos(stepId: string, photos: readonly PickedPhoto[]): Promise<string[]> {
  // Waits for every copy to end, even after one has failed. `Promise.all` would reject at the
  // first failure, while other copies could still be finishing and would be missed by the cleanup.
  // The place in the name keeps photos of one step apart: `-p0`, `-p1` and so on.
  const copies = await Promise.allSettled(
    photos.map(({ uri }, place) => keepPhoto(uri, `${stepId}-p${place}`)),
  );
  const kept = copies.flatMap((copy) => (copy.status === "fulfilled" ? [copy.value] : []));
  // An empty list passes here too, as 0 equals 0, and gives no files.
  if (kept.length === photos.length) return kept;
  // If the second of three photos fails, the two copies that were made are removed before the
  // error is thrown. `allSettled` keeps a failed removal from hiding that error.
  await Promise.allSettled(kept.map(forgetPhoto));
  throw new Error("A photo could not be copied");
}
