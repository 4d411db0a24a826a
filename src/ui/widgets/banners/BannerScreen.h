#pragma once

#include "ui/foundation/screens/Screen.h"
#include "ui/foundation/tween/Animation.h"
#include "ui/widgets/banners/BannerData.h"

namespace ui {

struct BannerScreenData : ScreenData {
    std::string Message;
    economy::BrokerageListPtr Rewards;
    float InitialDelay = 0.75f;  ///< seconds
    std::string AudioEventName;
    /// Their callbacks have to close the screen or lead to another one.
    std::vector<StandardButtonConfig> ActionButtonList;
};

/// A screen that consists of a `Banner` with rewards.
class BannerScreen final : public Screen<BannerScreenData> {
public:
    std::shared_ptr<engine::Sequence> ShowSequence(Callback done, Direction direction) override;
    std::shared_ptr<engine::Sequence> HideSequence(Callback done, Direction direction) override;

private:
    Animation _animShowHide{*this};
};

}  // namespace ui
