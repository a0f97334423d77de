/*
 * Corrects one request, and lets a machine be added or changed or a site be added without leaving
 * the screen. While one of those inner forms is open it is returned in place of the request's own
 * form. The typed texts sit in the store that useEdit holds, so they outlive the switch, and an
 * inner form hands back its result by writing the new id into that store. The field groups read
 * and fill the same store, and on saving editBody turns it into the body that useEdit sends.
 */
import { useQueryClient } from "@tanstack/react-query";
import { useState } from "react";
import { Text } from "react-native";
import { SiteForm } from "@/company/SiteForm";
import { useSession } from "@/core/session";
import { EquipmentForm } from "@/equipment/EquipmentForm";
import { SavedEquipmentForm } from "@/equipment/SavedEquipmentForm";
import { abilitiesOf } from "@/model/account/rights";
import type { Equipment } from "@/model/equipment/equipmentBodies";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { LIMITS } from "@/model/server/limits";
import { FormField } from "@/ui/FormField";
import { FormScreen } from "@/ui/FormScreen";
import { FieldErrors } from "@/ui/fieldErrorsContext";
import { Screen } from "@/ui/Screen";
import { useTheme } from "@/ui/theme";
import { tooShort } from "@/ui/tooShort";
import { reportedHoursError } from "../reportedHoursError";
import { editBody, TITLE_MIN } from "./editRules";
import { MachineField } from "./MachineField";
import { PlanFields } from "./PlanFields";
import { ProblemPhotos } from "./ProblemPhotos";
import { SiteField } from "./SiteField";
import { useEdit } from "./useEdit";

/** The form that stands in for this one until its record is saved. */
type Inner = { kind: "machine"; id?: string } | { kind: "site" };

export function EditForm({ request }: { request: RequestDetail }) {
  const { text } = useTheme();
  const { user } = useSession();
  const queries = useQueryClient();
  // Called above the early returns below, so the form's texts and what was sent last stay alive
  // while an inner form is on the screen.
  const { form, save, errors, leave } = useEdit(request);
  const [inner, setInner] = useState<Inner | null>(null);
  // Kept beside the id in the form because the id alone can't be drawn as a row. It is set after a
  // change as well as after a creation.
  const [made, setMade] = useState<Equipment>();
  // Null both when the user's abilities don't include clients and when the request has no client.
  // The "||" turns false and undefined alike into null, the one empty value that EditField allows.
  const clientId = (abilitiesOf(user).withClients && request.client?.id) || null;
  const close = () => setInner(null);

  if (inner?.kind === "machine") {
    // Serves both machine forms. After a change the id is the one already chosen, so filling it
    // alters nothing; after a creation it selects the new machine.
    const saved = (machine: Equipment) => {
      form.fill({ equipmentId: machine.id });
      setMade(machine);
      close();
    };
    const formProps = { clientId, onCreated: saved, onCancel: close };
    return (
      <Screen key="machine">
        <Text role="heading" style={text.title}>
          {inner.id ? "Изменить технику" : "Новая техника"}
        </Text>
        {inner.id ? <SavedEquipmentForm id={inner.id} {...formProps} /> : <EquipmentForm {...formProps} />}
      </Screen>
    );
  }
  // The machine case has returned above, so only the site is left here.
  if (inner) {
    return (
      <Screen key="site">
        <Text role="heading" style={text.title}>
          Новый объект
        </Text>
        <SiteForm
          clientId={clientId}
          initialAddress={request.client?.address}
          onCreated={(site) => {
            // SiteField is not handed the new site as MachineField is handed the made machine, so
            // it can learn of it only from a list that is read again. The refresh is not awaited:
            // the form closes at once.
            void queries.invalidateQueries({ queryKey: ["sites"] });
            form.fill({ siteId: site.id });
            close();
          }}
          onCancel={close}
        />
      </Screen>
    );
  }

  // What is lacking names only the title and the description, the two texts that editBody demands.
  // A wrong date or number is explained under its own field, and editBody returns null for it as
  // well.
  return (
    <FormScreen
      key="request"
      of={form}
      body={(typed) => editBody(typed, request)}
      lacks={({ title, description }) => [
        tooShort(title, TITLE_MIN, "что случилось"),
        !description.trim() && "подробное описание",
      ]}
      change={save}
      save="Сохранить"
      cancel={leave}
    >
      <Text style={text.mono}>{request.number}</Text>
      <FieldErrors value={errors}>
        <FormField of={form} name="title" label="Что случилось" maxLength={LIMITS.MAX_TITLE_LENGTH} />
        <FormField of={form} name="description" label="Подробное описание" multiline numberOfLines={5} />
        <ProblemPhotos request={request} />
        <PlanFields form={form} request={request} clientId={clientId} />
        <MachineField
          form={form}
          request={request}
          clientId={clientId}
          made={made}
          openForm={(machineId) => setInner({ kind: "machine", id: machineId })}
        />
        <SiteField
          form={form}
          request={request}
          clientId={clientId}
          openForm={() => setInner({ kind: "site" })}
        />
        <FormField
          of={form}
          name="reportedEngineHours"
          label="Моточасы со слов заказчика"
          hint="Для инженера. В карточку машины запишет инженер после работ"
          error={reportedHoursError}
          keyboardType="number-pad"
        />
        <FormField of={form} name="contactName" label="Контакт на объекте" />
        <FormField of={form} name="contactPhone" label="Телефон для связи" keyboardType="phone-pad" />
      </FieldErrors>
    </FormScreen>
  );
}
