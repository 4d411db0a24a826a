#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "ui/foundation/screens/ScreenData.h"
#include "ui/foundation/tween/MarbolenTween.h"

namespace ui {

enum class AnimationType : int32_t { Fade, Scale, MoveLeft, MoveRight };

/// How an element appears or disappears.
struct ElementAnimConfig {
    toolkit::Element* Element = nullptr;
    AnimationType Type = AnimationType::Fade;
    float Duration = 0.25f;
    float StartValue = 0, EndValue = 1;  ///< an opacity, or the distance from the side in pixels
    engine::Ease Ease = engine::Ease::OutCirc;
    float Delay = 0;  ///< after its turn; may be negative
    /// Fades the element as well. Required for moves, since elements start with an opacity of 0.
    bool IncludeFade = true;
    std::optional<float> FadeDuration = std::nullopt;
    std::optional<engine::Ease> FadeEase = std::nullopt;
};

/// Shows and hides the elements of a screen one after the other. A new animation cancels the
/// previous one, whose callback is then never called. Main thread.
class TrovAnim {
public:
    using Callback = std::function<void()>;
    using Direction = std::optional<ScreenDirection>;
    using Sequence = MarbolenTween::Sequence;

    TrovAnim() = default;
    TrovAnim(const TrovAnim&) = delete;
    /// Cancels the animation, since its elements and its callback may be destroyed with the screen.
    ~TrovAnim() { CancelAnim(); }

    /// The time between the starts of two elements, in seconds.
    float ElementDelayStepIn = 0.12f, ElementDelayStepOut = 0.05f;
    float ElementOpacitySpeed = 0.25f, ElementScaleSpeed = 0.3f;

    Sequence CreateShowSequence(Callback callback, Direction direction,
                                const std::vector<toolkit::Element*>& elements,
                                float initialDelay = 0);
    Sequence CreateHideSequence(Callback callback, Direction direction,
                                const std::vector<toolkit::Element*>& elements);
    Sequence CreateShowSequence(Callback callback, Direction direction,
                                const std::vector<ElementAnimConfig>& customConfigs,
                                float initialDelay = 0);
    Sequence CreateHideSequence(Callback callback, Direction direction,
                                const std::vector<ElementAnimConfig>& customConfigs);
    void CancelAnim();

private:
    Sequence Begin(Callback callback, float timeScale);
    std::vector<ElementAnimConfig> ConfigsOf(const std::vector<toolkit::Element*>& elements) const;

    Sequence _currentSequence;
};

}  // namespace ui
