#pragma once

#include "ui/foundation/tween/Animation.h"
#include "ui/widgets/items/RewardCard.h"

namespace ui {

/// The image key of a chest, and the rewards in it.
struct RewardChestData {
    std::string Icon;
    economy::PresentationEntries Rewards;
};

/// A chest that throws out its rewards one by one, into a row beside it: the `RewardCard` in
/// "chest" and the element "reward-container".
class RewardChest final : public VisualElementWithSubscriptions {
public:
    void SetData(const RewardChestData& data);
    MarbolenTween::Sequence Show(bool skipAnim = false);

private:
    Animation _animShowHide{*this};
};

}  // namespace ui
