/*
 * Lists the lots installed under a request and switches, factory by factory, whether access to
 * them is granted. A press hands over the factory as it was shown, and `granted` in that copy
 * decides whether a question comes first, what is sent and what counts as done.
 */
import { useQuery } from "@tanstack/react-query";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { becomes } from "@/core/taken";
import type { InstallationConsent, InstalledLotAccess } from "@/model/parts/lotCheckBodies";
import { dots } from "@/model/text/texts";
import { Entries } from "@/ui/Entries";
import { Fold } from "@/ui/Fold";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { useChange } from "@/ui/useChange";
import { lotSharing } from "./queries";

type Factory = InstalledLotAccess["factories"][number];

/** Lets factories see where their lots were built in, and ends that again. */
export function LotSharing({ id }: { id: string }) {
  const { data } = useQuery(lotSharing(id));
  const change = useChange({
    // Granting asks first and spells out what the factory will see. Withdrawing gives false here
    // and goes out at once.
    ask: ({ factory }: { stockMoveId: string; factory: Factory }) =>
      !factory.granted && {
        title: "Разрешить доступ заводу?",
        text: `${factory.name} увидит номер и модель машины, запчасть, количество и дату установки этой партии.`,
        yes: "Разрешить",
      },
    // Sends the state wanted, not a request to flip it: a factory shown with false goes out as
    // true, and sending the same step twice still asks for true.
    send: ({ stockMoveId, factory }) =>
      api(at("requests", id, "lot-sharing"), {
        method: "PATCH",
        body: {
          stockMoveId,
          factoryId: factory.id,
          granted: !factory.granted,
        } satisfies InstallationConsent,
      }),
    // Done once the same factory under the same stock move differs from the copy pressed on. Both
    // ids are compared because consent is given for the pair, and the factory may stand under
    // another installation too.
    taken: ({ stockMoveId, factory }) =>
      becomes(lotSharing(id), ({ installations }) =>
        installations.some(
          (one) =>
            one.stockMoveId === stockMoveId &&
            one.factories.some((known) => known.id === factory.id && known.granted !== factory.granted),
        ),
      ),
    refused: ["Доступ не изменён", "Проверьте связь"],
  });
  // Nothing shows while the list is loading, couldn't be loaded or is empty.
  if (!data?.installations.length) return null;
  return (
    <Section title="Доступ завода к установленным партиям">
      <Fold title="Управлять доступом" openTitle="Свернуть">
        <Entries of={data.installations} by={({ stockMoveId }) => stockMoveId}>
          {({ stockMoveId, article, name, code, factories }) => (
            <>
              <Lines of={[dots(article, name, `партия ${code}`)]} />
              <Entries of={factories}>
                {(factory) => (
                  <>
                    <Lines of={[factory.name]} />
                    <PrimaryButton
                      secondary
                      title={factory.granted ? "Отозвать согласие" : "Разрешить доступ"}
                      busy={change.busy}
                      onPress={() => change.run({ stockMoveId, factory })}
                    />
                  </>
                )}
              </Entries>
            </>
          )}
        </Entries>
      </Fold>
    </Section>
  );
}
