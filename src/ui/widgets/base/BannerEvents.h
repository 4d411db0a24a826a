#pragma once

#include "base/Observable.h"

namespace toolkit {
class Element;
}

/// Lets a list with a limited number of selections notify the widget that confirms them, so that
/// neither depends on the other. Main thread only.
namespace ui::BannerEvents {

struct MaxSelectionsChange {
    const toolkit::Element* List;
    bool IsMax;  ///< whether the limit is reached
};

base::Observable<MaxSelectionsChange> OnMaxSelectionsChanged();
void TriggerMaxSelectionsChanged(const toolkit::Element& list, bool isMax);

}  // namespace ui::BannerEvents
