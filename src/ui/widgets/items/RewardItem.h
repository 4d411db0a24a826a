#pragma once

#include "ui/foundation/tween/StillElement.h"

namespace ui {

/// An amount of one reward: the icon "reward-asset" and the label "amount-label".
class RewardItem : public StillElement {
public:
    /// `type` is the icon's style class.
    void SetData(const std::string& type, int amount);

private:
    std::string _type;
};

}  // namespace ui
