/*
 * Collects the engineer's mark and puts it into the phone's queue rather than sending it, so it
 * can be saved without a network. Photos to choose from are those of the data and the uploads
 * still waiting; ticks hold their keys, the chosen rows and the version of the data. A step
 * already in the queue is reported at the top. If it was refused, its draft can be brought back
 * and its works ticked again against the current data.
 */
import { useState } from "react";
import { Text } from "react-native";
import { serverNow } from "@/core/serverClock";
import { formatDate } from "@/model/time/dates";
import { CLAIM_LIMITS } from "@/model/warranty/claimCodes";
import {
  type CommercialWarrantyMark,
  commercialWarrantyMarkInputSchema,
} from "@/model/warranty/commercialBodies";
import type { CommercialWarrantyFieldData } from "@/model/warranty/commercialRecords";
import {
  COMMERCIAL_WARRANTY_MAX_ROWS,
  uploadChoice,
  warrantyFieldPhotoChoices,
} from "@/model/warranty/commercialWarranty";
import { useKeepStep } from "@/requests/actionProvider";
import { useOwnSteps } from "@/requests/steps/ownItems";
import { useQueuedPhotos } from "@/requests/uploadProvider";
import { localId } from "@/sync/localId";
import { ChangeButton } from "@/ui/ChangeButton";
import { Check } from "@/ui/Check";
import { Failure } from "@/ui/Failure";
import { FormField } from "@/ui/FormField";
import type { Typed } from "@/ui/formStore";
import { Group } from "@/ui/Group";
import { useShowAround } from "@/ui/inSight";
import { Missing } from "@/ui/Missing";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { useRule } from "@/ui/useRule";
import { checkedBody } from "./checkedBody";
import {
  type FieldTicks,
  isMarkBlocked,
  markBody,
  markedTicks,
  markLacks,
  refusedMark,
  restoredTicks,
  withRow,
} from "./fieldMarkRules";
import { PhotoChecks } from "./PhotoChecks";
import { type Own, shownTicks, toggled } from "./ticks";

const { DESCRIPTION_MAX, MAX_PHOTOS } = CLAIM_LIMITS;

interface Props {
  request: { id: string; number: string };
  userId: string;
  data: CommercialWarrantyFieldData;
  /** Reads the works and photos again. */
  refresh(): Promise<CommercialWarrantyFieldData>;
}

export function FieldMarkForm({ request, userId, data, refresh }: Props) {
  const { text, tone } = useTheme();
  const { mark, rows } = data;
  const steps = useOwnSteps(request.id);
  const queued = steps.find(({ code }) => code === "WARRANTY_MARK");
  const draft = refusedMark(queued);
  // A failed upload is no longer offered, and shownTicks then drops its tick, so the mark can't
  // wait for a photo that isn't coming.
  const waiting = useQueuedPhotos(request.id).filter(({ status }) => status !== "failed");
  // A function, because restore needs the choices of the data it has just read, not of the data on
  // screen.
  const choicesIn = (now: CommercialWarrantyFieldData) =>
    warrantyFieldPhotoChoices(
      now,
      waiting.map(({ id }) => id),
    );
  const choices = choicesIn(data);

  const form = useForm({ description: mark?.description ?? "" });
  const [own, setOwn] = useState<Own<FieldTicks> | null>(null);
  // The time of the saved mark serves as its version: own ticks that were saved over this one give
  // way when a mark with another time arrives.
  const markedAt = mark?.at ?? null;
  const ticks = shownTicks(own, markedTicks(data, choices), markedAt, {
    rows,
    photos: choices.map(({ key }) => key),
  });
  // A mark waiting in the queue blocks the form, and so does a pending COMPLETE. A failed mark
  // lifts the block even with COMPLETE behind it, so that it can be put right.
  const isBlocked = isMarkBlocked(steps);
  // While blocked, nothing is reported as lacking, since filling it in wouldn't help; the save
  // button is held by isBlocked itself. Items may be falsy, hence the some(Boolean) below.
  const missing = ({ description }: Typed<"description">) => (isBlocked ? [] : markLacks(ticks, description));
  const isIncomplete = useRule(form, (typed) => missing(typed).some(Boolean));

  const showAround = useShowAround();
  const keep = useKeepStep();
  const save = useChange({
    async send() {
      // One id names both the mark in the body and the step in the queue, and each save makes a
      // new one.
      const id = localId("warranty", 8);
      // Checked before keep, so a body that breaks a rule throws here and never enters the queue.
      const body = checkedBody(
        commercialWarrantyMarkInputSchema,
        markBody(ticks, form.get().description, id),
      );
      await keep({
        id,
        userId,
        requestId: request.id,
        requestNumber: request.number,
        code: "WARRANTY_MARK",
        body,
        queuedAt: serverNow().toISOString(),
      });
    },
    taken: "onPhone",
    refused: "here",
    done: () => {
      // Ticks changed during the save are another object and aren't in the queued body, so they
      // stay as they are. Untouched ones are noted as replacing the mark known now.
      setOwn((now) => (now === own ? now && { ...now, replaces: markedAt } : now));
      showAround();
    },
  });

  const restore = async (refused: CommercialWarrantyMark) => {
    // At the site there may be no network: then those in hand have to do.
    const now = await refresh().catch(() => data);
    form.fill({ description: refused.description });
    // Photos return under the keys that the choices have now: a mark with photo "p1" ticks
    // "upload:local-1" if that upload became p1. Rows return unticked, so the engineer has to
    // check each work against the data just read.
    setOwn(restoredTicks(refused, now, choicesIn(now)));
  };

  return (
    <>
      {queued && (
        <Text role="alert" style={[text.secondary, queued.status === "failed" ? tone.crit : tone.warn]}>
          {queued.status === "failed" ? queued.error : "Отметка в очереди. Уйдёт после загрузки фото."}
        </Text>
      )}
      {isBlocked && !queued && <Text style={text.secondary}>Работы уже сданы: отметить их нельзя.</Text>}
      {draft && (
        <ChangeButton
          secondary
          title="Восстановить черновик и сверить работы"
          taken="onPhone"
          send={() => restore(draft)}
        />
      )}
      {mark && (
        <Text style={[text.secondary, tone.safe]}>
          {`Отметка сохранена для диспетчера · ${formatDate(mark.at)}`}
        </Text>
      )}
      <Group>
        {rows.map(({ id, title }) => {
          // A full list locks only the rows not ticked; the others stay active, or nothing could
          // be exchanged.
          const isTicked = ticks.rowIds.includes(id);
          return (
            <Check
              key={id}
              label={title}
              checked={isTicked}
              disabled={!isTicked && ticks.rowIds.length >= COMMERCIAL_WARRANTY_MAX_ROWS}
              onPress={() => setOwn(withRow(ticks, id, data))}
            />
          );
        })}
      </Group>
      <Text style={text.label}>Фото для диспетчера</Text>
      <PhotoChecks
        photos={choices.map((choice) => ({
          ...choice,
          uri: waiting.find(({ id }) => uploadChoice(id) === choice.key)?.uri,
        }))}
        chosen={ticks.photos}
        isFull={ticks.photos.length >= MAX_PHOTOS}
        toggle={(key) => setOwn({ ...ticks, photos: toggled(ticks.photos, key) })}
      />
      {choices.length === 0 && <Text style={text.secondary}>Добавьте снимок в фотографии заявки.</Text>}
      <ChangeButton secondary title="Обновить работы и фото" taken="onPhone" send={refresh} />
      <FormField
        of={form}
        name="description"
        label="Что выявили и какую работу отметили"
        multiline
        numberOfLines={4}
        maxLength={DESCRIPTION_MAX}
      />
      <Failure of={[save]} />
      <Missing of={form} names={missing} />
      <PrimaryButton
        title="Сохранить отметку"
        busy={save.busy}
        disabled={isBlocked || isIncomplete}
        onPress={() => save.run()}
      />
    </>
  );
}
