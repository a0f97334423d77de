/*
 * Lets a user add, change and remove counted cells and then hand in the sheet. The buttons beside
 * the cells do not edit in place: they fill the one form below, whose save sends the cell. A sheet
 * that was returned allows just the named cells to be counted again, with no adding or removing.
 * Saving, removing and handing in go through one change, so they share its busy state.
 */
import { STOCK_CELL_CODE_MAX } from "@/model/parts/cellCounts";
import { MOVED_MAX } from "@/model/parts/stockFields";
import { numberError, withComma } from "@/model/text/decimals";
import { Form } from "@/ui/Form";
import { FormField } from "@/ui/FormField";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { useForm } from "@/ui/useForm";
import { useRule } from "@/ui/useRule";
import { CellButton, Cells } from "./Cells";
import type { SheetProps } from "./CountSheet";
import { countedCell, isCounted, lastRecount } from "./countRules";
import { SheetEnd } from "./SheetEnd";
import { NO_CELL, useCountChange } from "./useCountChange";

/** Where somebody at the shelves writes down what lies in each cell. */
export function Counting({ sheet, changed, close }: SheetProps) {
  const { part } = sheet;
  // NO_CELL is both the starting content and what "cancel" puts back. The form is shared by the
  // cell buttons, the fields and the rules below.
  const form = useForm(NO_CELL);
  const change = useCountChange(sheet, changed, form);
  // After a return only the named cells can be counted again.
  const again = lastRecount(sheet)?.cells.map(({ code }) => code);
  // In a first count the fields are there from the start. After a return they stay hidden until a
  // cell's button fills in the code, and the code field is locked, so no other cell can be
  // entered. The check is for a return, not for its length: an empty list of cells would still
  // hide the fields.
  const hasFields = useRule(form, ({ code }) => !again || code !== "");
  // Either field counts, so a quantity without a code also blocks handing in. Otherwise the sheet
  // could go off without the cell that is still in the form.
  const isTyping = useRule(form, ({ code, quantity }) => code !== "" || quantity !== "");
  return (
    <>
      <Cells sheet={sheet}>
        {({ code, quantity }) =>
          again ? (
            again.includes(code) && (
              <CellButton title={`Пересчитать ${code}`} onPress={() => form.fill({ code, quantity: "" })} />
            )
          ) : (
            <>
              <CellButton
                title="Изменить"
                onPress={() => form.fill({ code, quantity: withComma(quantity) })}
              />
              <CellButton
                title="Удалить"
                disabled={change.busy}
                onPress={() => change.run({ action: "REMOVE", code })}
              />
            </>
          )
        }
      </Cells>
      {hasFields && (
        <Form
          of={form}
          body={(typed) => countedCell(sheet, typed)}
          lacks={({ code, quantity }) => [!code.trim() && "код ячейки", !quantity.trim() && "количество"]}
          change={change}
          save="Сохранить ячейку"
          cancel={isTyping ? () => form.fill(NO_CELL) : undefined}
        >
          <FormField
            of={form}
            name="code"
            label="Код ячейки"
            maxLength={STOCK_CELL_CODE_MAX}
            autoCapitalize="none"
            autoCorrect={false}
            editable={!again}
          />
          <FormField
            of={form}
            name="quantity"
            label={`Фактическое количество, ${part.unit}`}
            keyboardType="decimal-pad"
            error={({ quantity }) => numberError(quantity, { hundredths: true, most: MOVED_MAX })}
          />
        </Form>
      )}
      <Lines
        of={[
          isTyping && {
            text: "Сначала сохраните ячейку или нажмите «Отмена»",
            kind: "secondary",
            tone: "warn",
          },
        ]}
      />
      <PrimaryButton
        title="Передать на проверку"
        disabled={isTyping || change.busy || !isCounted(sheet)}
        onPress={() => change.run({ action: "SUBMIT", allCellsCounted: true })}
      />
      <SheetEnd change={change} close={close} />
    </>
  );
}
