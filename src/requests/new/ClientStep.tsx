/*
 * Lets the user pick the client of a new request from a list or enter a new one, then moves the
 * wizard on to the machine. Both ways end in the same `choose`, so a client just created is
 * treated like one that was tapped. The draft belongs to the wizard; the step itself remembers
 * only whether the form is open.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { ClientForm } from "@/company/ClientForm";
import { clientOptions } from "@/company/catalogQueries";
import type { Client } from "@/model/company/clientBodies";
import { dots } from "@/model/text/texts";
import { Group } from "@/ui/Group";
import { Loaded } from "@/ui/Loaded";
import { OptionRow } from "@/ui/OptionRow";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { RestOfList } from "@/ui/RestOfList";
import { Spinner } from "@/ui/Spinner";
import { StepTitle } from "./StepTitle";
import type { WizardStep } from "./wizardStep";

export function ClientStep({ draft, change }: WizardStep) {
  const clients = useQuery(clientOptions());
  const [isAdding, setAdding] = useState(false);
  // Machine, site and template hang on the client, so they are cleared with it, even when the same
  // client is tapped again. The site becomes undefined, not the null that the next step writes
  // when a user unselects one; the two must stay distinct. Setting `step` in the same change keeps
  // the next screen from appearing with the former client's machine.
  const choose = (client: Client) =>
    change({ client, machine: null, site: undefined, template: null, step: "equipment" });
  return (
    <>
      <StepTitle title="Клиент" />
      {isAdding ? (
        <ClientForm onCreated={choose} onCancel={() => setAdding(false)} />
      ) : (
        <>
          <PrimaryButton secondary title="Новый клиент" onPress={() => setAdding(true)} />
          <Loaded
            of={{ ...clients, data: clients.data?.items }}
            wait={<Spinner />}
            missing={({ message }) => message}
            retry="Повторить"
            empty="Клиентов пока нет — добавьте первого."
          >
            {(all) => (
              <Group gap="sm">
                {all.map((client) => (
                  <OptionRow
                    key={client.id}
                    title={client.name}
                    subtitle={dots(client.phone, client.address)}
                    selected={client.id === draft.client?.id}
                    onPress={() => choose(client)}
                  />
                ))}
              </Group>
            )}
          </Loaded>
          <RestOfList of={clients} />
        </>
      )}
    </>
  );
}
