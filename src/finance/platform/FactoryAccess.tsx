import { useQuery, useQueryClient } from "@tanstack/react-query";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { readNow } from "@/core/readNow";
import { becomes } from "@/core/taken";
import { Entries } from "@/ui/Entries";
import { Failure } from "@/ui/Failure";
import { Lines } from "@/ui/Lines";
import { Loaded } from "@/ui/Loaded";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { useChange } from "@/ui/useChange";
import { type PlatformCompany, platformCompanies } from "./platformRepairs";

/** Which factories see what other companies have repaired on their machines. */
export function FactoryAccess() {
  const companies = useQuery(platformCompanies());
  return (
    <Section title="История ремонтов у заводов">
      <Lines of={["Машины сопоставляются по марке производителя и заводскому номеру."]} />
      <Loaded of={companies} wait="Загрузка…" failed={({ message }) => message} retry="Повторить">
        {(all) => (
          <Entries of={all.filter(({ mode }) => mode === "FACTORY")}>
            {(factory) => <Factory factory={factory} />}
          </Entries>
        )}
      </Loaded>
    </Section>
  );
}

function Factory({ factory: { id, name, externalRepairHistory } }: { factory: PlatformCompany }) {
  const queries = useQueryClient();
  const change = useChange({
    send: async (enabled: boolean) => {
      await api(at("platform", "companies", id, "external-repair-history"), {
        method: "PATCH",
        body: { enabled },
      });
      // Until the list shows the new state, the next press would send the same one again.
      return readNow(queries, platformCompanies()).catch(() => null);
    },
    taken: (enabled) =>
      becomes(platformCompanies(), (all) =>
        all.some((one) => one.id === id && one.externalRepairHistory === enabled),
      ),
    refresh: [platformCompanies().queryKey],
    refused: "here",
  });
  return (
    <>
      <Lines of={[name]} />
      <PrimaryButton
        secondary
        title={externalRepairHistory ? "Выключить доступ" : "Включить доступ"}
        busy={change.busy}
        onPress={() => change.run(!externalRepairHistory)}
      />
      <Failure of={[change]} />
    </>
  );
}
