#pragma once

#include "screens/missions/rifts/RiftCardData.h"
#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"
#include "ui/foundation/items/SelectionContainers.h"

namespace ui {

/// A rift in the list of those that are open. The player steps through its difficulties, in the
/// `Selector` of "rift-card__difficulty-selector".
class RiftCard final : public VisualElementWithSubscriptionsOf<RiftCardData> {
protected:
    void Bind() override;

private:
    void ShowDifficulties(const RiftCardData& data);

    std::string _statusClass;
};

/// The rifts that are open, of which one is chosen.
class RiftList final : public ItemViewSingleSelectionContainer {
public:
    RiftList() : ItemViewSingleSelectionContainer("riftlist-list") {}
};

/// All there is to say of the rift that is chosen. Its document reads it from the data.
class RiftDetails final : public VisualElementWithSubscriptionsOf<RiftCardData> {};

}  // namespace ui
