/*
 * Lays out the customer's section for a request that repeats an earlier repair, and renders
 * nothing for one that doesn't. One record from the repeatWarranty query feeds the parts below,
 * and its flags decide which of them may act: the conclusion, the work plan, the materials and the
 * decision. The parts that write share the customerCase source of this request. The work plan
 * appears once the conclusion is accepted and names some covered work.
 */
import { useQuery } from "@tanstack/react-query";
import { router } from "expo-router";
import { useState } from "react";
import { at } from "@/core/at";
import { downloadAct } from "@/media/documents";
import { requestPath } from "@/model/requests/requestLinks";
import type { RepeatWarrantyCase } from "@/model/warranty/repeatRecords";
import { Lines } from "@/ui/Lines";
import { OptionRow } from "@/ui/OptionRow";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { customerCase, repeatWarranty } from "./caseQueries";
import { responseLines, termLines } from "./caseTexts";
import { MaterialsForm, NO_MATERIALS } from "./MaterialsForm";
import { asksMaterials } from "./materialRules";
import { RepeatDecision } from "./RepeatDecision";
import { WarrantyConclusion } from "./WarrantyConclusion";
import { WarrantyMaterials } from "./WarrantyMaterials";
import { WarrantyWorkPlan } from "./WarrantyWorkPlan";
import { awaitsCustomer } from "./workPlanRules";

/** A repair that did not hold, as the customer follows it. Most requests repeat none and have no such section. */
export function RepeatWarranty({ id }: { id: string }) {
  const { data: record } = useQuery(repeatWarranty(id));
  // Nothing shows while the record is loading, when it failed to load without earlier data, or
  // when it has no original. The original is passed on its own because this check narrows
  // record.original but not the type of record, so Case would have to test it again.
  return record?.original ? <Case id={id} record={record} original={record.original} /> : null;
}

interface Props {
  id: string;
  record: RepeatWarrantyCase;
  original: NonNullable<RepeatWarrantyCase["original"]>;
}

function Case({ id, record, original }: Props) {
  // This one flag opens three things to the customer: the mark that the section awaits them, the
  // answers to the conclusion, and customerPath of the work plan, without which the plan is only
  // read.
  const { response, conclusion, canAnswerConclusion } = record;
  // Shared by two children: a press on replace in WarrantyMaterials sets replacesId, and
  // MaterialsForm reads and changes the whole pick. Starting a replacement spreads NO_MATERIALS
  // first, so whatever was picked before is dropped. asksMaterials also gets replacesId, as a
  // chosen replacement bears on whether the form is shown.
  const [picked, setPicked] = useState(NO_MATERIALS);
  const source = customerCase(id);
  const path = at("requests", id, "repeat-warranty");
  // The id of the original can be missing. Its name is then plain text instead of a link, and the
  // act can't be downloaded even if there is one.
  const { id: originalId, number } = original;
  const named = `Исходный ремонт · ${number}`;
  return (
    <Section
      title={record.repeatDefect ? "Повторный дефект" : "Решение по гарантии при повторе"}
      awaits={canAnswerConclusion && awaitsCustomer(record)}
    >
      {originalId ? (
        <OptionRow title={named} onPress={() => router.push(requestPath(originalId))} />
      ) : (
        <Lines of={[named]} />
      )}
      <Lines of={[...termLines(original), ...responseLines(record, record.deadline, record.routed)]} />
      <WarrantyConclusion
        path={path + at("conclusion")}
        source={source}
        item={conclusion}
        history={record.conclusionHistory}
        canAnswer={canAnswerConclusion}
      />
      {conclusion?.status === "ACCEPTED" && conclusion.coveredWork !== "" && (
        <WarrantyWorkPlan
          customerPath={canAnswerConclusion ? path + at("work-plan") : undefined}
          source={source}
          plan={record.workPlan}
          coveredWork={conclusion.coveredWork}
        />
      )}
      <WarrantyMaterials
        id={id}
        source={source}
        files={record.materials}
        required={response?.requiredMaterials}
        onReplace={
          record.canProvideMaterials ? (replacesId) => setPicked({ ...NO_MATERIALS, replacesId }) : undefined
        }
      />
      {asksMaterials(record, picked.replacesId) && (
        <MaterialsForm id={id} record={record} picked={picked} onPick={setPicked} />
      )}
      {original.act && originalId && (
        <PrimaryButton
          secondary
          title="Акт исходного ремонта"
          onPress={() => downloadAct(originalId, number)}
        />
      )}
      <RepeatDecision id={id} decision={record.decision} canEdit={record.canEdit} />
    </Section>
  );
}
