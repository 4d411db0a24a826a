#pragma once

#include "simulation/model/Enums.h"
#include "ui/foundation/tween/Animation.h"
#include "ui/widgets/base/TrovVisualElement.h"

namespace ui {

enum class StepStatus { Pending, Success, Failure };
ENUM_NAMES(StepStatus, Pending, Success, Failure)

/// Returns the key of the action's picture, or an empty string if it has none.
const char* ConvertPipIconToImage(simulation::PipIconType type);

/// An action that the player is asked to perform, with its picture in "fte-step__icon". The finger
/// "fte-step__pointer" in "fte-step__pointer-container" shows how to swipe.
class FTEGameplayPipStep final : public TrovVisualElement {
public:
    void SetType(simulation::PipIconType type);
    void SetStatus(StepStatus status);
    StepStatus Status() const { return _status; }
    // Each of these restarts the swipe animation.
    void SetSwipeDistance(float distance);
    void SetSwipeDuration(float seconds);
    void SetSwipePointerScaleOutSize(float scale);

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void UpdateElement() override;
    void AnimateSetup() override;
    void AnimateIn() override;

private:
    simulation::PipIconType _type = simulation::PipIconType::None;
    StepStatus _status = StepStatus::Pending;
    float _swipeDistance = 60, _swipeDuration = 0.45f, _swipePointerScaleOutSize = 1.1f;
    Animation _swipe{*this};
};

/// The actions of a lesson in a row, below the instruction. Its document contains
/// "fte-counter__pips-container" and a `LineHeightLabel`.
class FTEGameplayPipCounter final : public TrovVisualElement {
public:
    void Setup(const std::vector<simulation::PipIconType>& actions, const std::string& prompt);
    /// Marks all pips before `pipIndex` as done, and that pip as done or failed.
    void UpdateCounter(int pipIndex, bool failed);

private:
    std::vector<FTEGameplayPipStep*> _steps;
};

/// An action with a short text, in an `OutlinedLabel` and an `FTEGameplayPipStep`.
class FTEGameplayPipHint final : public TrovVisualElement {
public:
    void SetData(const std::string& text, simulation::PipIconType type);

protected:
    void UpdateElement() override;

private:
    std::string _text;
    simulation::PipIconType _type = simulation::PipIconType::None;
};

}  // namespace ui
