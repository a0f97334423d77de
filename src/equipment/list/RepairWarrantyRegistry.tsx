/*
 * Lists repair warranties that end within a chosen number of days, inside a fold and one page at a
 * time. The search and branch come from the machine list, while the term is chosen here. The three
 * together key the paged part, so changing one remounts it and the page number starts at 1 again.
 * Each entry links to its machine and, where the data allows, to the act and to a repeat repair.
 */
import { useQuery } from "@tanstack/react-query";
import { router } from "expo-router";
import { useState } from "react";
import { dots } from "@/model/text/texts";
import { formatIsoDate } from "@/model/time/days";
import { Choice } from "@/ui/Choice";
import { Entries } from "@/ui/Entries";
import { Fold } from "@/ui/Fold";
import { Lines } from "@/ui/Lines";
import { Loaded } from "@/ui/Loaded";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { SideBySide } from "@/ui/SideBySide";
import { OpenAct } from "../card/OpenAct";
import { RepeatUnderWarranty } from "../card/RepeatUnderWarranty";
import { type RepairWarrantyEntry, repairWarranties } from "./listQueries";

interface Props {
  /** What the list of machines is narrowed to. */
  search: string;
  branchName: string;
}

/**
 * Kept as strings because the same value serves the choice, the query key and the request.
 */
const TERMS = ["7", "30", "90", "365"].map((days) => ({ value: days, label: `${days} дн.` }));

/** The warranties on repairs that end soon. */
export function RepairWarrantyRegistry(props: Props) {
  // Held outside the fold, so the chosen term does not depend on whether the fold keeps its
  // content mounted.
  const [days, setDays] = useState("30");
  return (
    <Fold title="Истекающие гарантии" openTitle="Свернуть реестр гарантий">
      <Registry {...props} days={days} onDays={setDays} />
    </Fold>
  );
}

interface RegistryProps extends Props {
  days: string;
  onDays(days: string): void;
}

function Registry({ search, branchName, days, onDays }: RegistryProps) {
  // Everything in this object becomes part of the key below. A value added here also resets the
  // page when it changes.
  const filters = { search, branchName, days };
  return (
    <Section title="Реестр гарантий">
      <Choice filters label="Срок гарантии" value={days} options={TERMS} onChange={onDays} />
      <Pages key={JSON.stringify(filters)} filters={filters} />
    </Section>
  );
}

/** Other filters begin at the first page again. */
function Pages({ filters }: { filters: Omit<RegistryProps, "onDays"> }) {
  const [page, turnTo] = useState(1);
  // The page is part of the query key, so turning it is enough to ask for the next one. One repair
  // can have separate warranties for work and for parts, which is why the entries are keyed by
  // request and kind together.
  const warranties = useQuery(repairWarranties(filters, page));
  return (
    <>
      <Loaded of={warranties} wait="Загружаем гарантии…" failed={({ message }) => message}>
        {({ items }) =>
          items.length === 0 ? (
            <Lines of={[{ text: "За выбранный срок гарантий не истекает.", kind: "secondary" }]} />
          ) : (
            <Entries of={items} by={(entry) => `${entry.requestId} ${entry.kind}`}>
              {(entry) => <WarrantyEntry {...entry} />}
            </Entries>
          )
        }
      </Loaded>
      <SideBySide buttons>
        {page > 1 && <PrimaryButton secondary title="Назад" onPress={() => turnTo(page - 1)} />}
        {warranties.data?.hasMore && (
          <PrimaryButton secondary title="Дальше" onPress={() => turnTo(page + 1)} />
        )}
      </SideBySide>
    </>
  );
}

function WarrantyEntry(entry: RepairWarrantyEntry) {
  // Any kind other than "LABOR" is labelled as parts. The act has an unknown type and is only
  // tested for presence.
  const { kind, dueOn, machine, branchName, equipmentId, number, title, act, canLink, requestId } = entry;
  return (
    <>
      <Lines of={[dots(kind === "LABOR" ? "Работы" : "Детали", `до ${formatIsoDate(dueOn)}`)]} />
      <PrimaryButton
        secondary
        title={dots(machine, branchName)}
        onPress={() => router.push({ pathname: "/equipment/[id]", params: { id: equipmentId } })}
      />
      <Lines of={[{ text: dots(number, title), kind: "secondary" }]} />
      {!!act && <OpenAct requestId={requestId} number={number} />}
      {canLink && <RepeatUnderWarranty requestId={requestId} />}
    </>
  );
}
