/*
 * Lists service campaigns with their machines for fleet owners and factories that may read the
 * dashboard. One query feeds everything: the view filters its campaigns, and the result is
 * flattened into rows, each campaign followed by its machines. The open forms of both kinds live
 * here, above the rows, so a row that the list unmounts does not lose what was typed. Publishing
 * is for factories, the filters are for fleets.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { Text } from "react-native";
import { useCan, useSession } from "@/core/session";
import {
  CAMPAIGN_FILTER_LABELS,
  type CampaignMachine,
  INSPECTION_PERIOD_LABELS,
  type ServiceCampaign,
} from "@/model/fleet/campaigns";
import { displayTimeZone, toZonedInput } from "@/model/time/timeZones";
import { Chips } from "@/ui/Chips";
import { Choice } from "@/ui/Choice";
import { Group } from "@/ui/Group";
import { InPlace } from "@/ui/InPlace";
import { List } from "@/ui/List";
import { Loaded } from "@/ui/Loaded";
import { useTheme } from "@/ui/theme";
import { useMinute } from "@/ui/useMinute";
import { CampaignSection } from "./CampaignSection";
import { serviceCampaigns } from "./campaignQueries";
import { type CampaignView, machineBranches, shownCampaigns } from "./campaignRules";
import type { PlanForm } from "./InspectionPlanner";
import { MachineResult } from "./MachineResult";
import type { OpenForms } from "./openForms";
import { Publish } from "./Publish";
import type { ResultForm } from "./resultForm";

/** Bulletins of factories, and the checks of the machines that they concern. */
export function ServiceCampaigns() {
  const mode = useSession().user?.companyMode;
  const mayRead = useCan()("dashboard:read");
  const isFleet = mode === "FLEET_OWNER";
  // Without a user the mode is undefined and nothing is drawn, so the query inside Campaigns does
  // not start either.
  return mayRead && (isFleet || mode === "FACTORY") ? <Campaigns isFleet={isFleet} /> : null;
}

const VIEWS = [
  { value: false, label: "Все кампании" },
  { value: true, label: "Мои осмотры" },
];
/**
 * The period matters only together with isMine, which is why it can hold a value from the start
 * without hiding a campaign.
 */
const ALL: CampaignView = { branch: "", isMine: false, period: "TODAY", filter: "ALL" };

/** A campaign's own row, or that of one of its machines. */
interface Row {
  /**
   * Each row carries its campaign, also that of a machine, because the result needs the campaign's
   * id and whether it is closed.
   */
  campaign: ServiceCampaign;
  machine?: CampaignMachine;
}

function Campaigns({ isFleet }: { isFleet: boolean }) {
  const { text } = useTheme();
  const userId = useSession().user?.id;
  const mayWrite = useCan()("request:update");
  const campaigns = useQuery(serviceCampaigns());
  const [view, setView] = useState(ALL);
  // This map is never replaced, so results being typed survive a change of filters. The plans
  // below have a setter because they do not.
  const [results] = useState<OpenForms<ResultForm>>(() => new Map());
  const [plans, setPlans] = useState<OpenForms<PlanForm>>(() => new Map());
  // Serves both as a comparison and as the planner's key. Spreading a change over the view keeps
  // the order of its fields, so equal views give equal strings: choosing "TODAY" while it holds
  // yields the same text.
  const filters = JSON.stringify(view);
  const choose = (change: Partial<CampaignView>) => {
    const next = { ...view, ...change };
    // A tap on the filter that holds already takes no plan away.
    if (JSON.stringify(next) === filters) return;
    // The new view changes the planner's key and the new map drops its forms. Both are needed, for
    // a remounted planner would find its old form in the old map, with machines picked that the
    // filters may now hide.
    setView(next);
    setPlans(new Map());
  };
  const all = campaigns.data ?? [];
  // The first ten characters of the zoned time are the day, such as "2027-03-02", in the form that
  // dueOn has. It is the day in the displayed time zone, which may differ from the UTC day around
  // midnight.
  const shown = shownCampaigns(all, view, toZonedInput(useMinute(), displayTimeZone()).slice(0, 10));
  // Taken from the unfiltered campaigns; taken from the shown ones, the other branches would
  // vanish from the choices as soon as one is picked.
  const branches = machineBranches(all.flatMap(({ machines = [] }) => machines));

  // A campaign "c" with machines "5" and "4" gives three rows with the keys "c/", "c/5" and "c/4".
  // Loaded draws nothing on success, as the rows are the list's own; it is there for waiting,
  // failure and an empty answer. The text about filters needs at least one campaign loaded, so it
  // does not appear beside the text for none at all.
  return (
    <List<Row>
      refresh={[campaigns]}
      data={shown.flatMap((campaign) => [
        { campaign },
        ...(campaign.machines ?? []).map((machine) => ({ campaign, machine })),
      ])}
      keyExtractor={({ campaign, machine }) => `${campaign.id}/${machine?.id ?? ""}`}
      renderItem={({ item: { campaign, machine } }) =>
        machine ? (
          <MachineResult
            campaignId={campaign.id}
            isClosed={!!campaign.closedAt}
            machine={machine}
            userId={userId}
            mayWrite={mayWrite}
            forms={results}
          />
        ) : (
          <CampaignSection campaign={campaign} mayWrite={mayWrite} forms={plans} filters={filters} />
        )
      }
      ListHeaderComponent={
        <>
          <Text role="heading" style={text.heading}>
            Сервисные кампании
          </Text>
          {mayWrite && !isFleet && (
            <InPlace title="Новый бюллетень">{(close) => <Publish close={close} />}</InPlace>
          )}
          <Loaded
            of={campaigns}
            wait="Загрузка…"
            failed={({ message }) => message}
            retry="Повторить"
            empty="Доступных кампаний нет."
          >
            {() => null}
          </Loaded>
          {isFleet && (
            <>
              <Choice
                filters
                spoken="Какие кампании показать"
                value={view.isMine}
                options={VIEWS}
                onChange={(isMine) => choose({ isMine })}
              />
              {view.isMine && (
                <Choice
                  filters
                  label="Срок осмотра"
                  value={view.period}
                  options={INSPECTION_PERIOD_LABELS.choices}
                  onChange={(period) => choose({ period })}
                />
              )}
            </>
          )}
          {isFleet && branches.length > 0 && (
            <>
              <Filter
                label="Филиал кампании"
                value={view.branch}
                options={[{ value: "", label: "Все филиалы" }, ...branches]}
                onChange={(branch) => choose({ branch })}
              />
              {!view.isMine && (
                <Filter
                  label="Состояние проверки"
                  value={view.filter}
                  options={CAMPAIGN_FILTER_LABELS.choices}
                  onChange={(filter) => choose({ filter })}
                />
              )}
            </>
          )}
          {all.length > 0 && shown.length === 0 && (
            <Text style={text.secondary}>По этим фильтрам проверок нет.</Text>
          )}
        </>
      }
    />
  );
}

/**
 * The type parameter keeps the exact values of the options, so onChange hands back a branch or
 * filter value and not just any string.
 */
function Filter<V extends string>(props: React.ComponentProps<typeof Chips<V>>) {
  const { text } = useTheme();
  return (
    <Group>
      <Text style={text.secondary}>{props.label}</Text>
      <Chips {...props} />
    </Group>
  );
}
