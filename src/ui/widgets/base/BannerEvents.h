#pragma once

#include "base/Observable.h"

/// Lets a list that allows a number of choices tell whoever confirms them, without knowing each
/// other. Main thread.
namespace ui::BannerEvents {

/// True when as many are chosen as may be.
base::Observable<bool> OnMaxSelectionsChanged();
void TriggerMaxSelectionsChanged(bool isMax);

}  // namespace ui::BannerEvents
