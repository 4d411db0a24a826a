/*
 * Passes selection changes from lists to subscribers through one shared subject, which is created
 * at its first use and lives until the program ends.
 */
#include "ui/widgets/base/BannerEvents.h"

namespace ui::BannerEvents {

namespace {

const base::Subject<MaxSelectionsChange>& Changes() {
    static const base::Subject<MaxSelectionsChange> changes;
    return changes;
}

}  // namespace

base::Observable<MaxSelectionsChange> OnMaxSelectionsChanged() { return Changes(); }

void TriggerMaxSelectionsChanged(const toolkit::Element& list, bool isMax) {
    Changes().OnNext({&list, isMax});
}

}  // namespace ui::BannerEvents
