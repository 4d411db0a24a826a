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
    /// What comes next. Also after a story that couldn't be told.
    std::function<void()> InterludeCompleted;
};

/// A mission that is nothing but a comic. Whoever has read or skipped it has completed it.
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
