#pragma once

#include "screens/missions/rifts/RiftCardData.h"
#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"
#include "ui/foundation/items/SelectionContainers.h"

namespace ui {

/// A rift in the list of open rifts. The player selects its difficulty in the `Selector` of
/// "rift-card__difficulty-selector".
class RiftCard final : public VisualElementWithSubscriptionsOf<RiftCardData> {
protected:
    void Bind() override;

private:
    void ShowDifficulties(const RiftCardData& data);

    std::string _statusClass;
};

/// The list of open rifts, one of which is selected.
class RiftList final : public ItemViewSingleSelectionContainer {
public:
    RiftList() : ItemViewSingleSelectionContainer("riftlist-list") {}
};

/// Describes the selected rift. The document binds all data.
class RiftDetails final : public VisualElementWithSubscriptionsOf<RiftCardData> {};

}  // namespace ui
