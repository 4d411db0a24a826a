#pragma once

#include "ui/core/utils/StagedScreen.h"
#include "ui/foundation/tween/Animation.h"

namespace ui {

struct CallbackScreenData : ScreenData {
    std::function<void()> OnShowCallback;      ///< called once `Legal` has shown its logos
    std::function<void()> OnCompleteCallback;  ///< called once the player has pressed start
};

/// Shows the logos of the publisher and of the game one after the other.
class Legal final : public Screen<CallbackScreenData> {
public:
    std::shared_ptr<engine::Sequence> ShowSequence(Callback done, Direction direction) override;
    std::shared_ptr<engine::Sequence> HideSequence(Callback done, Direction direction) override;

private:
    Animation _anim{*this};
};

/// Waits for the player to press start.
class PressStart final : public StagedScreen<CallbackScreenData> {
protected:
    void Bind() override;
    Parts PartsIn() override {
        return {Q("label-start"), Q("button-login"), Q("label-account"), Q("label-terms"),
                Q("label-privacy")};
    }

private:
    void OnPressStart();
};

}  // namespace ui
