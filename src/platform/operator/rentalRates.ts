/** A rental rate for one machine, for a kind of machines, or for all when it names neither. */
interface RentalRate {
  equipmentId: string | null;
  kind: string | null;
  validFrom: string;
  /** The last day; none while the rate has no end. */
  validTo: string | null;
}

interface RentedMachine {
  id: string;
  kind: string;
}

/** How closely a rate fits the machine; negative for the rate of another one. */
function closeness({ equipmentId, kind }: RentalRate, machine: RentedMachine): number {
  if (equipmentId !== null) return equipmentId === machine.id ? 2 : -1;
  if (kind !== null) return kind.toLowerCase() === machine.kind.toLowerCase() ? 1 : -1;
  return 0;
}

/** The rate in force on a day: the closest one, of equally close ones the newest. */
export function pickRentalRate<R extends RentalRate>(
  rates: readonly R[],
  machine: RentedMachine,
  day: string,
): R | null {
  const [best] = rates
    .filter(({ validFrom, validTo }) => validFrom <= day && (validTo === null || day <= validTo))
    .map((rate) => ({ rate, close: closeness(rate, machine) }))
    .filter(({ close }) => close >= 0)
    .sort((a, b) => b.close - a.close || b.rate.validFrom.localeCompare(a.rate.validFrom));
  return best?.rate ?? null;
}
