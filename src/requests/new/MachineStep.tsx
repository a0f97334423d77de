/*
 * Lets the user choose the machine and the site of the work, or enter either one on the spot. The
 * machine comes first, as `chooseEquipment` decides what else in the draft changes with it, and
 * the contact texts follow the site. An open machine form takes the place of the whole step, while
 * an open site form takes the place of the site list and the buttons below it. "Дальше" stays
 * disabled until both are chosen.
 */
import { type UseQueryResult, useQuery, useQueryClient } from "@tanstack/react-query";
import { useState } from "react";
import { Text } from "react-native";
import { SiteForm } from "@/company/SiteForm";
import { EquipmentForm } from "@/equipment/EquipmentForm";
import { equipmentOptions } from "@/equipment/queries";
import { SavedEquipmentForm } from "@/equipment/SavedEquipmentForm";
import { isUnderWarranty } from "@/equipment/warranty";
import type { Site } from "@/model/company/siteBodies";
import type { Equipment } from "@/model/equipment/equipmentBodies";
import { formatDate } from "@/model/time/dates";
import { Lines } from "@/ui/Lines";
import { Loaded } from "@/ui/Loaded";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { RestOfList } from "@/ui/RestOfList";
import { Spinner } from "@/ui/Spinner";
import { spacing, useTheme } from "@/ui/theme";
import { MachineRows, SiteRows } from "../CatalogRows";
import { chooseEquipment, missingInPlace, siteContact } from "./newRequestRules";
import { StepTitle } from "./StepTitle";
import type { WizardStep } from "./wizardStep";

/**
 * The wizard runs this query, because it also needs the list to work out which site is chosen.
 */
interface Props extends WizardStep {
  sites: UseQueryResult<Site[]>;
}

/** The machine, and where the work will be done. */
export function MachineStep(step: Props) {
  const { draft, change, viewer } = step;
  // Null shows the lists. "edit" needs a chosen machine; without one the render falls through to
  // the form for a new machine.
  const [openForm, setOpenForm] = useState<"new" | "edit" | null>(null);
  const [addsSite, setAddsSite] = useState(false);
  // This site is the one the wizard has worked out from the draft and the list, so it may not be
  // in the stored draft yet. "Дальше" therefore writes it there together with the step.
  const { client, machine, site } = draft;
  const missing = missingInPlace(draft);
  // The draft goes in because the result depends on what was chosen before, and the time is passed
  // in so that the rule need not read the clock.
  const choose = (chosen: Equipment) => change(chooseEquipment(draft, chosen, new Date()));
  // A created or edited machine is chosen first and the form closed after, so the user returns to
  // the lists with it selected.
  const saved = (chosen: Equipment) => {
    choose(chosen);
    setOpenForm(null);
  };
  // Shared by both machine forms: creating and editing end in the same `saved`. The client id is
  // null when the draft has no client.
  const formProps = {
    clientId: client?.id ?? null,
    onCreated: saved,
    onCancel: () => setOpenForm(null),
  };

  return (
    <>
      <StepTitle title="Техника" chosen={client?.name} />
      {openForm === "edit" && machine ? (
        <SavedEquipmentForm id={machine.id} {...formProps} />
      ) : openForm ? (
        <EquipmentForm {...formProps} />
      ) : (
        <>
          {viewer.addCatalog && (
            <PrimaryButton secondary title="Новая техника" onPress={() => setOpenForm("new")} />
          )}
          <Machines clientId={client?.id ?? null} chosen={machine} onPress={choose} />
          <WarrantyLine draft={draft} />
          {viewer.addCatalog && machine && (
            <PrimaryButton
              secondary
              title={`Изменить ${machine.inventoryNumber}`}
              onPress={() => setOpenForm("edit")}
            />
          )}
          <SiteChoice {...step} isAdding={addsSite} setAdding={setAddsSite} />
          {/* The site that is being entered belongs to this client, and would not be the one that is chosen. */}
          {!addsSite && (
            <>
              <Lines of={[missing && { text: `Не хватает: ${missing}`, kind: "secondary", tone: "warn" }]} />
              <PrimaryButton
                title="Дальше"
                disabled={!machine || !site}
                onPress={() => change({ site, step: "details" })}
              />
              {viewer.withClients && (
                <PrimaryButton secondary title="Другой клиент" onPress={() => change({ step: "client" })} />
              )}
            </>
          )}
        </>
      )}
    </>
  );
}

/**
 * The chosen machine is passed whole, not as an id, so that it can be shown first even if the
 * loaded pages do not include it.
 */
interface MachinesProps {
  clientId: string | null;
  chosen: Equipment | null;
  onPress(machine: Equipment): void;
}

/**
 * Loads the machines for one client, or under a null id when there is none, and hands the
 * remaining pages to `RestOfList` at the end of the rows.
 */
function Machines({ clientId, chosen, onPress }: MachinesProps) {
  const machines = useQuery(equipmentOptions(clientId));
  return (
    <Loaded of={machines} wait={<Spinner />} missing={({ message }) => message} retry="Повторить">
      {({ items }) => (
        <MachineRows
          items={items}
          first={chosen}
          chosenId={chosen?.id}
          end={<RestOfList of={machines} />}
          onPress={onPress}
        />
      )}
    </Loaded>
  );
}

/**
 * Tells whether the chosen machine's warranty still holds. A machine with no warranty date gets no
 * line at all, which differs from one whose warranty has ended. The claim note is added only while
 * the warranty holds and the request type is "WARRANTY".
 */
function WarrantyLine({ draft: { machine, type } }: Pick<Props, "draft">) {
  const { colors, text } = useTheme();
  if (!machine?.warrantyUntil) return null;
  const date = formatDate(machine.warrantyUntil);
  // Colour and wording both come from this one check, so they cannot disagree.
  const holds = isUnderWarranty(machine.warrantyUntil, new Date());
  return (
    <Text style={[text.secondary, { color: holds ? colors.safe : colors.smoke }]}>
      {holds
        ? `На гарантии до ${date}${type === "WARRANTY" ? " — рекламация" : ""}`
        : `Гарантия закончилась ${date}`}
    </Text>
  );
}

interface SiteProps extends Props {
  isAdding: boolean;
  setAdding(adding: boolean): void;
}

/**
 * Chooses the site and carries its contact into the form. Tapping the chosen site again sets null,
 * which records that the user wants none, and leaves the contact texts as they are.
 */
function SiteChoice({ draft, change, form, viewer, sites, isAdding, setAdding }: SiteProps) {
  const { text } = useTheme();
  const queries = useQueryClient();
  const { client, site: chosen } = draft;
  const choose = (site: Site) => {
    // `draft.contact` is compared with what the form holds now. A falsy result means the texts are
    // to be left alone: the form is not filled and the draft keeps its former contact. When there
    // is a result, form and draft take the same value, and the next choice relies on that.
    const contact = siteContact(form.get(), draft.contact, site, client);
    if (contact) form.fill(contact);
    change({ site, contact: contact ?? draft.contact });
  };
  // The site is chosen at once, before the list has been read again; until then it is shown
  // through `first`.
  const saved = (site: Site) => {
    choose(site);
    setAdding(false);
    // The key is a prefix, so the site lists of all clients are marked stale. Nothing waits for
    // the refetch, and the form is already closed.
    void queries.invalidateQueries({ queryKey: ["sites"] });
  };
  return (
    <>
      <Text role="heading" style={[text.heading, { paddingTop: spacing.sm }]}>
        {isAdding ? "Новый объект" : "Где работать"}
      </Text>
      {isAdding ? (
        <SiteForm
          clientId={client?.id ?? null}
          initialAddress={client?.address}
          onCreated={saved}
          onCancel={() => setAdding(false)}
        />
      ) : (
        <>
          <Loaded of={sites} wait={<Spinner />} failed={({ message }) => message} retry="Повторить">
            {(items) => (
              <SiteRows
                items={items}
                first={chosen}
                chosenId={chosen?.id}
                onPress={(site) => (site.id === chosen?.id ? change({ site: null }) : choose(site))}
              />
            )}
          </Loaded>
          {viewer.addCatalog && (
            <PrimaryButton secondary title="Новый объект с адресом" onPress={() => setAdding(true)} />
          )}
        </>
      )}
    </>
  );
}
