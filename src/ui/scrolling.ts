import type { ScrollViewInstance } from "react-native";
import type { Place } from "./inSight";

export const GAP = 16;
/** Until the keyboard's arrival, or new content, has changed the layout. */
export const SETTLE_MS = 80;

/** Knows where a scroll view stands, and moves it to what has to be seen. */
export function scrolling(setContentHeight: (least: number) => void) {
  let view: ScrollViewInstance | null = null;
  let offset = 0;
  let contentHeight = 0;
  let isShowing = false;
  /** The section that was pressed last: how tall it was, and where the finger met it. */
  let press: { section: Place; height: number; y: number } | null = null;

  const by = (delta: number) => view?.scrollTo({ y: Math.max(0, offset + delta), animated: true });

  const show = (part: Place) => {
    if (isShowing) return;
    isShowing = true;
    setTimeout(() => {
      isShowing = false;
      part.current?.measureInWindow((_x, y, _width, height) => {
        view?.measureInWindow((_left, top, _all, shown) => {
          if (y < top || y + height > top + shown) by(y - top - GAP);
        });
      });
    }, SETTLE_MS);
  };

  const lift = (part: Place) => {
    setTimeout(() => {
      part.current?.measureInWindow((_x, y) => {
        view?.measureInWindow((_left, top, _width, shown) => {
          const delta = y - top - GAP;
          // However little is found, the content is tall enough for the field to stay up there.
          setContentHeight(offset + delta + shown);
          setTimeout(by, SETTLE_MS, delta);
        });
      });
    }, SETTLE_MS);
  };

  return {
    by,
    show,
    lift,
    attach(instance: ScrollViewInstance | null) {
      view = instance;
      return () => {
        view = null;
      };
    },
    moved(y: number) {
      offset = y;
    },
    pressed(section: Place, y: number) {
      press = null;
      section.current?.measureInWindow((_x, _y, _width, height) => {
        press = { section, height, y };
      });
    },
    /** Who scrolls on looks elsewhere by his own will. */
    dragged() {
      press = null;
    },
    resized(height: number) {
      const hasShrunk = height < contentHeight;
      contentHeight = height;
      if (!hasShrunk || !press) return;
      const { section, height: before, y: pressedAt } = press;
      setTimeout(() => {
        section.current?.measureInWindow((_x, y, _width, left) => {
          if (left > 0 && left < before && y + left < pressedAt) show(section);
        });
      }, SETTLE_MS);
    },
  };
}
