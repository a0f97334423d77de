/*
 * Puts together the stock lots screen: supplier tasks, the quarantine queue and the searchable
 * list. Rights are settled once in `StockLots` and handed down as flags. Each list reads its own
 * query and passes that query on to `LotCards` with the lots. Narrowed to a code or a part, the
 * screen keeps only the searchable list.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useCan, useSession } from "@/core/session";
import { canManageSupplierFollowUp } from "@/model/parts/supplierSettlements";
import { Fold } from "@/ui/Fold";
import { Loaded } from "@/ui/Loaded";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { BelowButton } from "@/ui/SideBySide";
import { LotCards } from "./LotCards";
import { ALL_LOTS, LotList } from "./LotList";
import { LotNote } from "./LotNote";
import { lotsToSettle, quarantine } from "./lotQueries";
import { LOT_TASKS, type LotTask } from "./lotRules";

interface Props {
  /** Shows the lots of this code only. */
  code?: string;
  /** Shows the lots of this part only. */
  partId?: string;
  /** The tasks that it opens with. */
  supplierTasks?: "review" | "rework";
}

/** The company's lots, its quarantine, and what suppliers still owe for parts that went back. */
export function StockLots({ code, partId, supplierTasks }: Props) {
  const { user } = useSession();
  const may = useCan();
  // Kept here, so that a folded list opens as it was.
  const [search, setSearch] = useState(ALL_LOTS);
  // Stands after the hooks, which must run in the same order on each render. A user with a
  // `fleetBranchName` sees nothing here, whatever his rights.
  if (!user || user.fleetBranchName || !may("stock:read")) return null;
  const canEdit = may("stock:write");
  // Tasks and quarantine span all lots, so they are left out when one code or part is asked for.
  const isWhole = !code && !partId;
  return (
    <>
      {isWhole && (
        <LotTasks first={supplierTasks} canEdit={canEdit} canReview={canManageSupplierFollowUp(user.role)} />
      )}
      {isWhole && (
        <Fold title="Очередь карантина" openTitle="Свернуть очередь карантина">
          <QuarantineLots canEdit={canEdit} />
        </Fold>
      )}
      <Fold title={code ? "Показать остатки и установки" : "Партии запчастей"} openTitle="Свернуть партии">
        <LotList code={code} partId={partId} canEdit={canEdit} search={search} onSearch={setSearch} />
      </Fold>
    </>
  );
}

interface TasksProps {
  first: LotTask | undefined;
  canEdit: boolean;
  canReview: boolean;
}

function LotTasks({ first, canEdit, canReview }: TasksProps) {
  // `first` only sets the opening choice; a later change of the prop doesn't move it. Pressing the
  // chosen task again sets null and closes its list.
  const [chosen, setChosen] = useState<LotTask | null>(first ?? null);
  // A task the user may not handle becomes false here and is skipped when the buttons are drawn.
  const tasks: (LotTask | false)[] = ["overdue", "escalated", canReview && "review", canEdit && "rework"];
  return (
    <>
      {tasks.map(
        (task) =>
          task && (
            <PrimaryButton
              key={task}
              secondary={task !== chosen}
              title={LOT_TASKS[task].title}
              onPress={() => setChosen(task === chosen ? null : task)}
            />
          ),
      )}
      {chosen && (
        <BelowButton>
          <LotsToSettle task={chosen} canEdit={canEdit} />
        </BelowButton>
      )}
    </>
  );
}

function LotsToSettle({ task, canEdit }: { task: LotTask; canEdit: boolean }) {
  // `lotsToSettle` is called again for the cards below; the same task gives the same key, so both
  // calls mean one cached answer.
  const lots = useQuery(lotsToSettle(task));
  return (
    <Loaded
      of={lots}
      wait={<LotNote text="Загружаем обязательства…" />}
      failed={({ message }) => message}
      retry="Повторить"
      empty={<LotNote text={LOT_TASKS[task].none} />}
    >
      {(found) => <LotCards of={found} list={lotsToSettle(task)} canEdit={canEdit} />}
    </Loaded>
  );
}

function QuarantineLots({ canEdit }: { canEdit: boolean }) {
  const queue = useQuery(quarantine());
  // The answer holds lots and owners together. Putting the lots alone in `data` lets `Loaded`
  // handle a plain list, while the owners are still taken from `queue`. Before the answer arrives
  // `data` stays undefined.
  const lots = { ...queue, data: queue.data?.lots };
  return (
    <Loaded
      of={lots}
      wait={<LotNote text="Загружаем очередь…" />}
      failed={({ message }) => message}
      retry="Повторить"
      empty={<LotNote text="Карантин пуст." />}
    >
      {(found) => (
        <LotCards of={found} list={quarantine()} canEdit={canEdit} owners={queue.data?.owners ?? []} />
      )}
    </Loaded>
  );
}
