/*
 * Lists agreements with their numbers and budget figures, seen from one of two sides chosen by a
 * route parameter. Each side is its own component with its own query, so just the chosen one is
 * fetched. Both wait for a session user, show the same loading texts and draw their numbers
 * through Figures. The customer's side can also change an agreement's limit; the contractor's side
 * is read-only.
 */
import { useQuery } from "@tanstack/react-query";
import { useLocalSearchParams } from "expo-router";
import { messageOf } from "@/core/errors";
import { useSession } from "@/core/session";
import { holds } from "@/core/taken";
import { Lines } from "@/ui/Lines";
import { Loaded } from "@/ui/Loaded";
import { Screen } from "@/ui/Screen";
import { Section } from "@/ui/Section";
import { AgreementNumber } from "./AgreementNumber";
import type { AgreementBudget } from "./agreementRecords";
import { agreementBudgetLabels, BUDGET_LIMITS, mayEditAgreements } from "./agreementRules";
import { agreements, agreementsAsContractor } from "./queries";

/** How much of their agreements' limits a fleet has used, or its contractors have earned. */
export function AgreementBudgetsScreen() {
  // Anything but "contractor", a missing parameter included, opens the customer's side.
  const { side } = useLocalSearchParams<{ side?: string }>();
  return side === "contractor" ? <AsContractor /> : <AsCustomer />;
}

/**
 * Spread into Loaded on both sides, so the keys must match the names of its props.
 */
const TEXTS = {
  wait: "Загрузка…",
  failed: (failure: Error) => messageOf(failure, "Не удалось загрузить. Проверьте связь"),
  retry: "Повторить",
  empty: "Договоров нет",
};

/**
 * The limit may be absent because there is no budget or because its limit is null. Both are read
 * as null, for the field's value and in the check after saving, so a cleared limit is recognised
 * as saved too. That check looks the agreement up by id in the same list that the screen shows.
 */
function AsCustomer() {
  const { user } = useSession();
  const own = useQuery({ ...agreements(), enabled: !!user });
  // Worked out once for the user, not per agreement: either every section has the limit field or
  // none has.
  const mayEdit = mayEditAgreements(user);
  return (
    <Screen refresh={[own]}>
      <Loaded of={own} {...TEXTS}>
        {(all) =>
          all.map(({ id, name, number, budget }) => (
            <Section key={id} isRecord title={name}>
              <Figures number={number} budget={budget} />
              {mayEdit && (
                <AgreementNumber
                  agreementId={id}
                  name="budgetLimit"
                  value={budget?.limit ?? null}
                  limits={BUDGET_LIMITS}
                  label="Лимит договора с НДС, ₽"
                  keyboardType="decimal-pad"
                  save="Сохранить лимит"
                  taken={(limit) =>
                    holds(agreements(), (now) =>
                      now.some((one) => one.id === id && (one.budget?.limit ?? null) === limit),
                    )
                  }
                  // The estimates of requests under the agreement show what is left.
                  refresh={[["estimates"]]}
                  refused="here"
                />
              )}
            </Section>
          ))
        }
      </Loaded>
    </Screen>
  );
}

/**
 * Sections are titled by the customer here, since a contractor tells his agreements apart by whom
 * they are with.
 */
function AsContractor() {
  const { user } = useSession();
  const taken = useQuery({ ...agreementsAsContractor(), enabled: !!user });
  return (
    <Screen refresh={[taken]}>
      <Loaded of={taken} {...TEXTS}>
        {(all) =>
          all.map(({ id, customer, number, budget }) => (
            <Section key={id} isRecord title={customer.name}>
              <Figures number={number} budget={budget} />
            </Section>
          ))
        }
      </Loaded>
    </Screen>
  );
}

/**
 * Either value may be missing. Without a number its line is skipped, and without a budget no
 * figures are added, so an agreement with neither shows its title alone.
 */
const Figures = ({ number, budget }: { number: string | null; budget: AgreementBudget | null }) => (
  <Lines of={[number && `Договор № ${number}`, ...(budget ? agreementBudgetLabels(budget) : [])]} />
);
