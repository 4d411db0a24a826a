#pragma once

#include "base/Observable.h"

namespace toolkit {
class Element;
}

/// Lets a list that allows a number of choices tell whoever confirms them, without knowing each
/// other. Main thread.
namespace ui::BannerEvents {

struct MaxSelectionsChange {
    const toolkit::Element* List;
    bool IsMax;  ///< as many are chosen as may be
};

base::Observable<MaxSelectionsChange> OnMaxSelectionsChanged();
void TriggerMaxSelectionsChanged(const toolkit::Element& list, bool isMax);

}  // namespace ui::BannerEvents
