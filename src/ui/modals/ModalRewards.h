#pragma once

#include "economy/brokerage/BrokeragePresentation.h"
#include "toolkit/core/Element.h"

namespace ui {

/// Fills the container with a card for each entry, in the place of what is there. None is ignored.
void ShowRewards(toolkit::Element* container, const economy::PresentationEntries& rewards,
                 bool skipAnim = false);

}  // namespace ui
