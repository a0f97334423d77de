/*
 * Lists the companies in FACTORY mode and lets the platform switch, for each, the access to
 * repairs done by others. The button sends the opposite of the value last loaded, and the outcome
 * is judged by the same companies list that feeds the screen.
 */
import { useQuery } from "@tanstack/react-query";
import { api } from "@/core/api";
import { at } from "@/core/at";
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
  // The query brings companies of every mode; the factories are picked out below, when the list is
  // drawn.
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

/**
 * A component of its own because hooks cannot be called inside the list's callback. Each factory
 * thus has its own busy state and its own failure.
 */
function Factory({ factory: { id, name, externalRepairHistory } }: { factory: PlatformCompany }) {
  const change = useChange({
    send: (enabled: boolean) =>
      api<unknown>(at("platform", "companies", id, "external-repair-history"), {
        method: "PATCH",
        body: { enabled },
      }),
    // Asks for the id and the sent value together: the id alone would match before anything has
    // changed. The value compared is the one passed to `run`, not the one currently drawn.
    taken: (enabled) =>
      becomes(platformCompanies(), (all) =>
        all.some((one) => one.id === id && one.externalRepairHistory === enabled),
      ),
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
