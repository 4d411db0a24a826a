#pragma once

#include "ui/foundation/elements/WhileAlive.h"
#include "ui/foundation/screens/Screen.h"
#include "ui/foundation/tween/Animation.h"

namespace ui {

class NISInterlude;

class MissionInterludeScreenData : public ScreenData {
public:
    explicit MissionInterludeScreenData(std::string interludeMissionId = {},
                                        std::function<void()> interludeCompleted = {});

    std::string InterludeMissionID;
    /// Called when the interlude is over, even if the story couldn't be shown.
    std::function<void()> InterludeCompleted;
};

/// A mission that consists only of a comic. It is completed when the player has read or skipped it.
class MissionInterludeScreen final : public Screen<MissionInterludeScreenData> {
public:
    std::shared_ptr<engine::Sequence> ShowSequence(Callback done, Direction direction) override;
    std::shared_ptr<engine::Sequence> HideSequence(Callback done, Direction direction) override;

protected:
    void Bind() override;
    void Awake() override;

private:
    base::Task<> Complete();
    void Leave();

    NISInterlude* _interlude = nullptr;
    Animation _animShowHide{*this};
};

}  // namespace ui
