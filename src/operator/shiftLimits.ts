export const SHIFT_LIMITS = {
  /** Hours after which a running shift's end is reminded of. */
  END_REMINDER_HOURS: 12,
  /** From so many hours a shift counts as long. */
  LONG_HOURS: 16,
  /** Engine hours above the machine card's reading from which the start of a shift warns. */
  HOURS_GAP_ALERT: 24,
  MAX_HOURS: 36,
  /** The most engine hours that one shift adds. */
  MAX_ENGINE_HOURS: 36,
  WORK_KIND_MAX: 200,
  VOLUME_MAX: 100,
  NOTE_MAX: 1000,
} as const;
