#pragma once

#include "ui/core/utils/TrovAnim.h"
#include "ui/foundation/screens/Screen.h"

namespace ui {

/// A screen whose parts appear one after the other, in front of the part "background", which fades
/// in.
template <class T>
class StagedScreen : public Screen<T> {
public:
    using typename ScreenBase::Callback;
    using typename ScreenBase::Direction;

    std::shared_ptr<engine::Sequence> ShowSequence(Callback done, Direction direction) override {
        if (auto* const background = this->Q("background")) {
            MarbolenTween::FadeFromTo(*background, 0, 1, 0.25f, engine::Ease::OutCirc);
        }
        return _trovAnim.CreateShowSequence(std::move(done), direction, PartsIn(), InitialDelay());
    }
    std::shared_ptr<engine::Sequence> HideSequence(Callback done, Direction direction) override {
        if (auto* const background = this->Q("background")) {
            MarbolenTween::Fade(*background, 0, 0.15f, engine::Ease::InCirc);
        }
        return _trovAnim.CreateHideSequence(std::move(done), direction, PartsOut());
    }

protected:
    using Parts = std::vector<toolkit::Element*>;
    /// Returns the parts in the order in which they appear.
    virtual Parts PartsIn() = 0;
    virtual Parts PartsOut() { return PartsIn(); }
    virtual float InitialDelay() const { return 0; }

    void Dispose() override {
        _trovAnim.CancelAnim();
        Screen<T>::Dispose();
    }

private:
    TrovAnim _trovAnim;
};

}  // namespace ui
