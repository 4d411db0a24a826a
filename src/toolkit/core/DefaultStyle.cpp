/*
 * Holds the built-in style rules of the controls as text and hands out the one sheet parsed from
 * it.
 */
#include "toolkit/core/DefaultStyle.h"

#include "toolkit/core/StyleSheet.h"

namespace toolkit {

// The class names tie these rules to the parts of the controls, so rename one only together with
// the code that assigns it. Specificity counts before position when sheets compete: a later
// sheet's `.ui-button` wins over the one here, but a border color in its plain `.ui-text-field`
// loses to `.ui-text-field:focus` while the field has the focus.
const StyleSheetPtr& DefaultStyle() {
    // Parsed on the first call and kept until the program ends, so the returned reference stays
    // valid. Callers share one pointer, by which Cascade::ScopeOf recognizes a sheet that already
    // applies. The raw string ends at the first closing parenthesis followed by a double quote, so
    // the rules can't contain that pair.
    static const StyleSheetPtr sheet = StyleSheet::Parse(R"(
.ui-button { text-align: middle-center; }
.ui-button:disabled { opacity: 0.5; }

.ui-field__label { margin-right: 5px; text-align: middle-left; }

.ui-toggle { flex-direction: row; align-items: center; }
.ui-toggle__mark { width: 12px; height: 12px; border-width: 1px; border-color: #8090a8; border-radius: 3px; }
.ui-toggle:checked > .ui-toggle__mark { background-color: #4fb3ff; border-color: #4fb3ff; }

.ui-slider { flex-direction: row; align-items: center; height: 15px; }
.ui-slider__track { flex-grow: 1; height: 3px; border-radius: 2px; background-color: #00000060; }
.ui-slider__handle { position: absolute; top: -4px; width: 12px; height: 12px; border-radius: 6px;
                     translate: -50% 0; background-color: white; }

.ui-progress { height: 10px; }
.ui-progress__track { flex-grow: 1; border-radius: 5px; background-color: #00000060; overflow: hidden; }
.ui-progress__fill { height: 100%; background-color: #4fb3ff; }
.ui-progress__title { position: absolute; inset: 0; text-align: middle-center; }

.ui-text-field { padding: 3px 4px; border-width: 1px; border-color: #8090a8; border-radius: 3px;
                 text-align: middle-left; flex-shrink: 0; }
.ui-text-field:focus { border-color: #4fb3ff; }

.ui-scroll-view__viewport { flex-grow: 1; overflow: hidden; }
.ui-scroll-view__content { flex-shrink: 0; }
.ui-scroll-view--horizontal > .ui-scroll-view__viewport { flex-direction: row; }
.ui-scroll-view--horizontal > .ui-scroll-view__viewport > .ui-scroll-view__content { flex-direction: row; }
.ui-scroll-view--both > .ui-scroll-view__viewport { align-items: flex-start; }
.ui-scroller { position: absolute; }
.ui-scroller--vertical { right: 1px; top: 1px; bottom: 1px; width: 3px; }
.ui-scroller--horizontal { bottom: 1px; left: 1px; right: 1px; height: 3px; }
.ui-scroller__thumb { border-radius: 1.3px; background-color: #ffffff60; }
.ui-scroller--vertical > .ui-scroller__thumb { width: 3px; }
.ui-scroller--horizontal > .ui-scroller__thumb { height: 3px; }

.ui-foldout__heading { text-align: middle-left; }
.ui-foldout__content { padding-left: 9px; }

.ui-drop-down { flex-direction: row; align-items: center; }
.ui-drop-down__value { flex-grow: 1; padding: 3px 4px; border-width: 1px; border-color: #8090a8;
                       border-radius: 3px; text-align: middle-left; }
.ui-drop-down__scrim { position: absolute; inset: 0; }
.ui-drop-down__menu { position: absolute; background-color: #202838; border-radius: 3px; color: white; }
.ui-drop-down__choice { padding: 3px 5px; text-align: middle-left; }
.ui-drop-down__choice:checked { background-color: #4fb3ff40; }
)",
                                                         "toolkit.css");
    return sheet;
}

}  // namespace toolkit
