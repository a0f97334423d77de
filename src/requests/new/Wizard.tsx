/*
 * Holds the whole state of a new request and leads it from step to step until the server has it.
 * The steps receive the draft and change it through `change`; typed texts live in the form, and
 * photos beside it. On submit the body is checked, the send is recorded under an idempotency key,
 * and the answer decides whether the request opens, the photo screen appears or an alert is shown.
 * The key ties a repeated try to the first one, so it must stay the same for as long as the wizard
 * is open.
 */
import { useQuery, useQueryClient } from "@tanstack/react-query";
import { useRef, useState } from "react";
import { Text } from "react-native";
import { siteOptions } from "@/company/catalogQueries";
import { ApiError, NoResponseError, OfflineError } from "@/core/errors";
import { tell } from "@/device/dialogs";
import type { PickedPhoto } from "@/media/takePhoto";
import { newIdempotencyKey } from "@/model/server/ids";
import { refusalOf } from "@/ui/changeRules";
import { FieldErrors } from "@/ui/fieldErrorsContext";
import { Group } from "@/ui/Group";
import { Screen } from "@/ui/Screen";
import { useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { activeRequests } from "../queries";
import { ClientStep } from "./ClientStep";
import { DetailsStep } from "./DetailsStep";
import { handledWarning } from "./handledMessage";
import { MachineStep } from "./MachineStep";
import {
  type NewRequestBody,
  NO_TEXTS,
  newRequestBody,
  originNotes,
  type RequestDraft,
  type RequestTexts,
  siteOf,
  stepCaption,
  type WizardViewer,
} from "./newRequestRules";
import { PhotosLeft } from "./PhotosLeft";
import type { Prefill } from "./prefill";
import { type Created, createdText, submitRequest } from "./submitRequest";
import { earlierTry, trying, unansweredTries } from "./tries";
import { offerEditing, useWizardEnd } from "./useWizardEnd";

const UNKNOWN = "Создана ли заявка, неизвестно. ";

interface Props {
  prefill: Prefill;
  viewer: WizardViewer;
}

/** The client, the machine and its site, then what happened. Everything stays while the user goes back and forth. */
export function Wizard({ prefill, viewer }: Props) {
  const { colors, text } = useTheme();
  const queries = useQueryClient();
  // The prefill is just the starting value; a later one would not replace what the user has
  // chosen.
  const [draft, setDraft] = useState(prefill.draft);
  const { isOpen, openRequest } = useWizardEnd({ ...draft, stock: viewer.stock });
  const [photos, setPhotos] = useState<PickedPhoto[]>([]);
  // Kept in state so that each retry from this wizard carries the same key. A new key on each
  // press could create a second request after a lost answer.
  const [ownKey] = useState(newIdempotencyKey);
  /** The user knows that somebody has handled the customer's message. */
  const isWarned = useRef(false);
  const [created, setCreated] = useState<Created | null>(null);
  const form = useForm<keyof RequestTexts>({ ...NO_TEXTS, ...prefill.typed });
  const change = (choice: Partial<RequestDraft>) => {
    const isLast = choice.step === "details";
    // Earlier tries are looked up on the way into the last step, where the question about them is
    // asked. Undefined means "not looked up" and leaves the draft's value alone.
    const earlier = isLast ? earlierTry(unansweredTries(queries), draft, ownKey) : undefined;
    // Building on the current draft keeps two changes made in the same event from overwriting each
    // other.
    setDraft((current) => ({ ...current, ...choice, ...(earlier !== undefined && { earlier }) }));
  };

  const clientId = draft.client?.id ?? null;
  // A viewer who works with clients has no sites to load until one is picked. For a viewer without
  // clients a null id is the normal case, so the query runs.
  const sites = useQuery({ ...siteOptions(clientId), enabled: !viewer.withClients || clientId !== null });
  // The steps and `submit` use this copy, with the site worked out from the loaded list, while
  // `draft` holds what was really chosen.
  const chosen = { ...draft, site: siteOf(draft, sites.data) };

  const create = useChange({
    send: async (body: NewRequestBody, { user }) => {
      // If the user said it is the same request, the key of the unanswered try is used again;
      // otherwise the wizard's own.
      const key = draft.earlier?.isSame ? draft.earlier.key : ownKey;
      // A key with an unanswered try may already have made the request, which could itself be why
      // the message looks handled. Warning about it then would mislead, so the check is skipped.
      const isRepeated = unansweredTries(queries).some((one) => one.key === key);
      if (draft.intake && !isRepeated && !isWarned.current) {
        const message = await handledWarning(draft.intake.id, user);
        // Set before the throw, so the warning stops the first press and the next one goes
        // through. It is a ref because nothing on screen depends on it.
        isWarned.current = !!message;
        if (message) throw new ApiError(409, { code: "INTAKE_HANDLED", message });
      }
      // The city is read at sending time and passed beside the body, as it is not part of it.
      const { city } = form.get();
      const { stock } = viewer;
      return trying(queries, { key, body, intakeId: draft.intake?.id ?? null }, (earlier) =>
        submitRequest({ draft, body, photos, city, key, earlier, user, stock }),
      );
    },
    // Once more makes no second request, and does what should have followed the first.
    taken: "repeatable",
    refresh: [["requests"], ["fleet"], ["sites"], ["intakes"]],
    done: (answer) => {
      // The home is covered. It would read its list on return, when the network may be gone.
      void queries.prefetchQuery(activeRequests(true));
      if (answer.isOutdated) void offerEditing(answer.request.id);
      for (const note of answer.notes) void tell("Заявка создана", note);
      // With all photos in place the request opens. Otherwise the retry screen needs a wizard that
      // is still open; if the user has left, an alert tells them instead.
      if (answer.failedPhotos.length === 0) openRequest(answer.request);
      else if (isOpen()) setCreated(answer);
      else void tell(...createdText(answer));
    },
    // Said in an alert too: the field that it stands under may be out of sight.
    refused: (failure) => {
      // With no answer, the request may or may not exist, so the text must not claim that it was
      // refused.
      const isSilent = failure instanceof OfflineError || failure instanceof NoResponseError;
      const { message } = refusalOf(failure, [], "Заявка не создана");
      // While the wizard is open, trying again is harmless because the key is the same. Once it is
      // closed that key is gone from the screen, so the user is sent to the list first.
      const next = isOpen()
        ? "Проверьте интернет и повторите"
        : "Поищите её в списке, прежде чем создать снова";
      if (isSilent) void tell("Нет связи с сервером", UNKNOWN + next);
      else void tell("Не получилось", message ?? "Заявка не создана");
    },
    fields: ["reportedEngineHours", "contactName", "contactPhone", "plannedAt"],
  });
  // Builds the body from the draft and the texts as they are at the press. Null ends it without a
  // message, since the last step already disables its buttons in that case.
  const submit = (previewWarranty: boolean) => {
    const body = newRequestBody(chosen, form.get(), viewer);
    if (!body) return;
    // A request that comes from a defect must stay with the machine of its source order; if
    // another was picked since, nothing is sent.
    if (draft.defectSource && draft.defectSource.equipmentId !== body.equipmentId)
      void tell("Не получилось", "Выберите машину из исходного наряда");
    else create.run(previewWarranty ? { ...body, previewWarranty } : body);
  };

  // This replaces the steps once the request exists, so it cannot be submitted again from here.
  if (created) return <PhotosLeft created={created} onDone={openRequest} />;
  const step = { draft: chosen, change, form, viewer };
  return (
    // Each step begins at its top.
    <Screen key={draft.step}>
      <Group>
        <Text style={text.caption}>{stepCaption(draft.step, viewer)}</Text>
        {originNotes(draft).map((note) => (
          <Text key={note} style={[text.body, { color: colors.blazeText }]}>
            {note}
          </Text>
        ))}
      </Group>
      {draft.step === "client" && <ClientStep {...step} />}
      {draft.step === "equipment" && <MachineStep {...step} sites={sites} />}
      {draft.step === "details" && (
        <FieldErrors value={create.fields}>
          <DetailsStep {...step} photos={photos} setPhotos={setPhotos} submit={submit} busy={create.busy} />
        </FieldErrors>
      )}
    </Screen>
  );
}
