#include "ui/widgets/base/BannerEvents.h"

namespace ui::BannerEvents {

namespace {

const base::Subject<bool>& Changes() {
    static const base::Subject<bool> changes;
    return changes;
}

}  // namespace

base::Observable<bool> OnMaxSelectionsChanged() { return Changes(); }

void TriggerMaxSelectionsChanged(bool isMax) { Changes().OnNext(isMax); }

}  // namespace ui::BannerEvents
