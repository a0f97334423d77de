/*
 * Shows a month's requests a page at a time and lets the user gather some of them into a package
 * of documents. The outer component holds the place (month, branch and page), and each change of
 * it remounts the inner one, so the chosen ids and the package's messages last no longer than the
 * page they belong to. One register query feeds the branch picker, the list and the package. Rows
 * report a new list of chosen ids, and the package is worked out again from the loaded items.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useSession } from "@/core/session";
import { canReviewDealDocuments, canUseDealRegister } from "@/finance/roleGates";
import { todayIso } from "@/model/staff/credentials";
import { Lines } from "@/ui/Lines";
import { Loaded } from "@/ui/Loaded";
import { Picker } from "@/ui/Picker";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Screen } from "@/ui/Screen";
import { SideBySide } from "@/ui/SideBySide";
import { useLargeText } from "@/ui/useLargeText";
import { useOneOpen } from "@/ui/useOneOpen";
import { MonthPicker } from "../MonthPicker";
import { DocumentPackage, useDocumentPackage } from "./DocumentPackage";
import { RegisterRequest } from "./RegisterRequest";
import { type DealRegisterItem, dealRegister, type RegisterPlace } from "./registerRecords";

/** A month's requests with their documents, and how far these have gone towards accounting. */
export function DealRegisterScreen() {
  const { user } = useSession();
  if (!user) return null;
  const { role, companyMode } = user;
  // Checked before Register is mounted, so a user without access doesn't start the register query
  // from here.
  if (!canUseDealRegister(role, companyMode)) {
    return (
      <Screen>
        <Lines of={["Раздел недоступен"]} />
      </Screen>
    );
  }
  return <Register reviews={canReviewDealDocuments(role, companyMode)} />;
}

function Register({ reviews }: { reviews: boolean }) {
  // The initialiser runs once, on mount: a today of 2026-03-14 gives the month 2026-03. A screen
  // left open past the month's end stays on the month it began with.
  const [place, move] = useState<RegisterPlace>(() => ({
    month: todayIso().slice(0, 7),
    branch: "",
    page: 1,
  }));
  // Another page begins at its top, with an empty package.
  return <Page key={JSON.stringify(place)} place={place} move={move} reviews={reviews} />;
}

interface PageProps {
  place: RegisterPlace;
  move(place: RegisterPlace): void;
  reviews: boolean;
}

function Page({ place, move, reviews }: PageProps) {
  const { month, branch, page } = place;
  const register = useQuery(dealRegister(place));
  const isLarge = useLargeText();
  // Ids are kept, not items, so that after a refresh the package sees the new states and versions
  // of its documents. An id that is no longer among the items adds nothing to it.
  const [chosen, choose] = useState<readonly string[]>([]);
  const documents = useDocumentPackage(
    (register.data?.items ?? []).filter(({ id }) => chosen.includes(id)),
    place,
  );
  // The sticky index 2 counts the children from zero: months, branches, package. An element put
  // before the package must move it. Both filters go back to page 1, since the page now shown may
  // not exist in the new selection.
  return (
    <Screen
      refresh={[register]}
      // The package's buttons stay in sight while a long list is gone through, unless large letters need the room.
      stickyHeaderIndices={documents.isShort && !isLarge ? [2] : []}
    >
      <MonthPicker
        shown={month}
        show={(next) => move({ ...place, month: next, page: 1 })}
        error="Введите месяц в формате ГГГГ-ММ"
      />
      <Branches
        branches={register.data?.branches ?? []}
        chosen={branch}
        choose={(next) => move({ ...place, branch: next, page: 1 })}
      />
      <DocumentPackage of={documents} place={place} reviews={reviews} />
      <Loaded of={register} wait="Загрузка…" retry="Повторить загрузку">
        {({ items }) => (
          <Requests of={items} place={place} reviews={reviews} chosen={chosen} choose={choose} />
        )}
      </Loaded>
      <SideBySide buttons>
        {page > 1 && (
          <PrimaryButton
            secondary
            title="Предыдущая страница"
            onPress={() => move({ ...place, page: page - 1 })}
          />
        )}
        {register.data?.hasMore && (
          <PrimaryButton
            secondary
            title="Следующая страница"
            onPress={() => move({ ...place, page: page + 1 })}
          />
        )}
      </SideBySide>
    </Screen>
  );
}

interface BranchesProps {
  branches: readonly string[];
  chosen: string;
  choose(branch: string): void;
}

function Branches({ branches, chosen, choose }: BranchesProps) {
  const pickers = useOneOpen();
  // While a newly chosen branch loads, the list of branches is empty; the picker stays because of
  // the choice itself, so the user can still go back to all branches, whose value is the empty
  // string.
  if (branches.length === 0 && !chosen) return null;
  return (
    <Picker
      filters
      of={pickers}
      name="branch"
      title={chosen || "Доступные филиалы"}
      options={[
        { value: "", label: "Все доступные филиалы" },
        ...branches.map((name) => ({ value: name, label: name })),
      ]}
      chosen={chosen}
      choose={choose}
    />
  );
}

interface RequestsProps {
  of: readonly DealRegisterItem[];
  place: RegisterPlace;
  reviews: boolean;
  /** The requests in the package. */
  chosen: readonly string[];
  choose(ids: readonly string[]): void;
}

function Requests({ of: items, place, reviews, chosen, choose }: RequestsProps) {
  // Both are held above the rows and handed to each of them, so that the rows share one open
  // return form and one open comparison.
  const returning = useOneOpen();
  const comparison = useOneOpen();
  if (items.length === 0) {
    return <Lines of={[{ text: "За выбранный месяц документов и сданных работ нет", kind: "secondary" }]} />;
  }
  return items.map((item) => {
    const isChosen = chosen.includes(item.id);
    return (
      <RegisterRequest
        key={item.id}
        item={item}
        place={place}
        reviews={reviews}
        isChosen={isChosen}
        toggle={() => choose(isChosen ? chosen.filter((id) => id !== item.id) : [...chosen, item.id])}
        returning={returning}
        comparison={comparison}
      />
    );
  });
}
