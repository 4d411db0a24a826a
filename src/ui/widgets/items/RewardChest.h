#pragma once

#include "ui/foundation/tween/Animation.h"
#include "ui/widgets/items/RewardCard.h"

namespace ui {

/// A chest, by its icon's key, and what is in it.
struct RewardChestData {
    std::string Icon;
    economy::PresentationEntries Rewards;
};

/// A chest that throws its rewards out, one after the other, into a row beside it: the `RewardCard`
/// in "chest" and the element "reward-container".
class RewardChest final : public VisualElementWithSubscriptions {
public:
    void SetData(const RewardChestData& data);
    MarbolenTween::Sequence Show(bool skipAnim = false);

private:
    Animation _animShowHide{*this};
};

}  // namespace ui
