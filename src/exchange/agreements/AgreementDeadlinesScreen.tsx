/*
 * Shows how contractors keep the deadlines of a fleet's agreements, one section per agreement,
 * from a single query. The counts of a group stand in its tappable summary, and the requests
 * behind them are rendered only while the group is open. Those who may edit agreements also find
 * the repair hours there. The agreement id ties the parts together: it keys the section, remembers
 * what is open and picks the group in which a saved number has to show.
 */
import { useQuery } from "@tanstack/react-query";
import { Text } from "react-native";
import { useSession } from "@/core/session";
import { holds } from "@/core/taken";
import { requestPath } from "@/model/requests/requestLinks";
import { dots } from "@/model/text/texts";
import { Entries } from "@/ui/Entries";
import { Group } from "@/ui/Group";
import { Lines } from "@/ui/Lines";
import { Loaded } from "@/ui/Loaded";
import { Screen } from "@/ui/Screen";
import { Section } from "@/ui/Section";
import { Tap } from "@/ui/Tap";
import { useTheme } from "@/ui/theme";
import { useOneOpen } from "@/ui/useOneOpen";
import { AgreementNumber } from "./AgreementNumber";
import type { AgreementDeadlineGroup } from "./agreementRecords";
import { deadlineLine, mayEditAgreements, REPAIR_HOURS_LIMITS } from "./agreementRules";
import { agreementDeadlines } from "./queries";

/** Whether a fleet's contractors come and finish in time. */
export function AgreementDeadlinesScreen() {
  const groups = useQuery(agreementDeadlines());
  // The summary and the list below it ask this one state about the same agreement id, so the
  // spoken `aria-expanded`, the "Свернуть" wording and the visible requests cannot disagree.
  const opened = useOneOpen();
  return (
    <Screen refresh={[groups]}>
      <Loaded
        of={groups}
        wait="Загрузка сроков…"
        retry="Повторить загрузку"
        empty="Заявок по договорам пока нет"
      >
        {(all) =>
          all.map((group) => (
            <Section
              key={group.agreementId}
              isRecord
              title={dots(group.contractor, group.number && `№ ${group.number}`)}
            >
              <Summary
                group={group}
                isOpen={opened.isOpen(group.agreementId)}
                toggle={() => opened.toggle(group.agreementId)}
              />
              {opened.isOpen(group.agreementId) && <Requests group={group} />}
            </Section>
          ))
        }
      </Loaded>
    </Screen>
  );
}

interface SummaryProps {
  group: AgreementDeadlineGroup;
  isOpen: boolean;
  toggle(): void;
}

/**
 * The counts come ready in the group and are not worked out again from its checks. Twelve requests
 * with overdue 2 and soon 1 read "12 заявок · просрочено 2 · в ближайшие сутки 1"; a zero is shown
 * as well.
 */
function Summary({ group: { requests, overdue, soon, late }, isOpen, toggle }: SummaryProps) {
  const { text, tone } = useTheme();
  return (
    <Tap aria-expanded={isOpen} onPress={toggle}>
      <Group>
        <Text style={text.body}>
          {dots(`${requests.length} заявок`, `просрочено ${overdue}`, `в ближайшие сутки ${soon}`)}
        </Text>
        <Text style={[text.secondary, tone.blazeText]}>
          {dots(`Сдано с опозданием ${late}`, isOpen ? "Свернуть" : "Открыть заявки")}
        </Text>
      </Group>
    </Tap>
  );
}

/**
 * Mounted only while its group is open, so closing the group takes the hours field off the screen
 * too. Each request gives one line that links to it and one for each check: two checks make three
 * lines. Without checks a placeholder line stands in, so that an absent deadline isn't mistaken
 * for one that was kept.
 */
function Requests({ group }: { group: AgreementDeadlineGroup }) {
  // Without a user this is false: the field is hidden, while the requests stay readable.
  const mayEdit = mayEditAgreements(useSession().user);
  return (
    <>
      {mayEdit && (
        <AgreementNumber
          agreementId={group.agreementId}
          name="repairHours"
          value={group.repairHours}
          limits={REPAIR_HOURS_LIMITS}
          label="Сдача ремонта после прибытия, часов"
          keyboardType="number-pad"
          maxLength={4}
          save="Сохранить срок"
          taken={(hours) =>
            holds(agreementDeadlines(), (all) =>
              all.some(
                ({ agreementId, repairHours }) => agreementId === group.agreementId && repairHours === hours,
              ),
            )
          }
          refused={["Срок не сохранён", "Проверьте связь"]}
        />
      )}
      <Entries of={group.requests}>
        {({ id, number, title, checks }) => (
          <Lines
            of={[
              { text: dots(number, title), to: requestPath(id) },
              ...(checks.length > 0
                ? checks.map(deadlineLine)
                : [{ text: "Срок пока не задан", kind: "secondary" as const }]),
            ]}
          />
        )}
      </Entries>
    </>
  );
}
