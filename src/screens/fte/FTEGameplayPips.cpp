/*
 * Shows the actions of a lesson as steps with an icon and a status, and demonstrates swipes with a
 * moving finger. The counter creates one step per action in `Setup` and keeps pointers to them,
 * through which `UpdateCounter` later sets their status. The hint stores its text and type and
 * passes them on to a label and a step once it is bound. The step keeps its state in fields, so
 * that `UpdateElement` can apply it again.
 */
#include "screens/fte/FTEGameplayPips.h"

#include "screens/fte/ClassNames.h"
#include "toolkit/controls/Documents.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/base/TrovImage.h"
#include "ui/widgets/texts/LineHeightLabel.h"

namespace ui {

using engine::Ease;
using simulation::PipIconType;

// The table begins at `None` and must follow the order of the enum. The index is not checked, so a
// new action needs an entry here.
const char* ConvertPipIconToImage(PipIconType type) {
    constexpr const char* images[] = {"",
                                      "fte_pip_tap",
                                      "fte_pip_hold",
                                      "fte_pip_swipe_r",
                                      "fte_pip_swipe_l",
                                      "fte_pip_swipe_u",
                                      "fte_pip_swipe_d"};
    return images[static_cast<int>(type) - static_cast<int>(PipIconType::None)];
}

void FTEGameplayPipStep::SetType(PipIconType type) {
    SwapClass(*this, "fte-step--", _type, type);
    auto* const icon = Q<TrovImage>("fte-step__icon");
    // Before binding, only the class and the field change; `UpdateElement` calls this method again
    // to set the icon.
    if (icon && IsBound()) icon->SetImageOrNone(ConvertPipIconToImage(_type));
}

void FTEGameplayPipStep::SetStatus(StepStatus status) {
    // Status and type classes share this prefix, so the two enums must not have a name in common.
    SwapClass(*this, "fte-step--", _status, status);
}

void FTEGameplayPipStep::SetSwipeDistance(float distance) {
    // The distance is built into the tweens, so a change needs a new sequence. Before
    // initialization it is enough to store it.
    _swipeDistance = distance;
    if (IsInitialized()) AnimateIn();
}

void FTEGameplayPipStep::SetSwipeDuration(float seconds) {
    _swipeDuration = seconds;
    if (IsInitialized()) AnimateIn();
}

void FTEGameplayPipStep::SetSwipePointerScaleOutSize(float scale) {
    _swipePointerScaleOutSize = scale;
    if (IsInitialized()) AnimateIn();
}

void FTEGameplayPipStep::UpdateElement() {
    SetType(_type);
    SetStatus(_status);
}

// Restores the state from which a round starts: container unmoved, finger invisible and enlarged.
void FTEGameplayPipStep::AnimateSetup() {
    auto* const container = Q("fte-step__pointer-container");
    auto* const pointer = Q("fte-step__pointer");
    if (!container || !pointer) return;
    container->InlineStyle().SetTranslate(toolkit::Translation{});
    pointer->InlineStyle().SetOpacity(0.f);
    pointer->SetTransformScale({_swipePointerScaleOutSize, _swipePointerScaleOutSize, 1});
}

void FTEGameplayPipStep::AnimateIn() {
    auto* const container = Q("fte-step__pointer-container");
    auto* const pointer = Q("fte-step__pointer");
    if (!container || !pointer) return;
    AnimateSetup();
    using namespace MarbolenTween;
    // With the default duration a round takes 2.15 seconds: the finger appears from 0 to 0.25,
    // moves from 0.45 to 0.9, disappears from 1.4 to 1.65, and the rest is a pause.
    const auto loop = _swipe.Begin();
    // Each round leaves the container at the swipe's end, so it must be moved back before the
    // finger appears again.
    loop->InsertCallback(0, [this] { AnimateSetup(); });
    loop->Insert(0, FadeFromTo(*pointer, 0, 1, 0.25f, Ease::OutQuad));
    loop->Insert(0, ScaleFromTo(*pointer, 0.25f, _swipePointerScaleOutSize, 1, Ease::OutQuad));
    loop->AppendInterval(0.2f);
    loop->Append(TranslateXFromTo(*container, 0.f, _swipeDistance, _swipeDuration, Ease::OutQuad));
    loop->AppendInterval(0.5f);
    loop->Append(FadeFromTo(*pointer, 1, 0, 0.25f, Ease::OutQuad));
    loop->Join(ScaleFromTo(*pointer, 0.25f, 1, 1.05f, Ease::OutQuad));
    loop->AppendInterval(0.5f);
    loop->Loops = -1;
}

void FTEGameplayPipStep::DeclareAttributes(toolkit::Attributes& attributes) const {
    TrovVisualElement::DeclareAttributes(attributes);
    attributes.Add("type", &FTEGameplayPipStep::SetType);
    attributes.Add("status", &FTEGameplayPipStep::SetStatus);
    attributes.Add("swipe-distance", &FTEGameplayPipStep::SetSwipeDistance);
    attributes.Add("swipe-duration", &FTEGameplayPipStep::SetSwipeDuration);
    attributes.Add("swipe-pointer-scale-out-size",
                   &FTEGameplayPipStep::SetSwipePointerScaleOutSize);
}

void FTEGameplayPipCounter::Setup(const std::vector<PipIconType>& actions,
                                  const std::string& prompt) {
    // Cleared before the holder is, as the pointers refer to the holder's children. Without a
    // holder the list stays empty and `UpdateCounter` does nothing.
    _steps.clear();
    EnableClass("fte-counter--no-prompt", prompt.empty());
    if (auto* const label = Q<LineHeightLabel>()) label->SetText(prompt);
    auto* const holder = Q("fte-counter__pips-container");
    if (!holder) return;
    holder->Clear();
    for (const PipIconType action : actions) {
        auto& step = AddInstance<FTEGameplayPipStep>(*holder);
        step.AddClass("fte-counter__pip-step");
        step.SetType(action);
        _steps.push_back(&step);
    }
}

// With four steps, `pipIndex` 1 and `failed` set, step 0 succeeds, step 1 fails, and steps 2 and 3
// are pending, with step 2 marked as present. An index of -1 leaves all pending and marks the
// first.
void FTEGameplayPipCounter::UpdateCounter(int pipIndex, bool failed) {
    int i = 0;
    for (FTEGameplayPipStep* const step : _steps) {
        step->SetStatus(i > pipIndex              ? StepStatus::Pending
                        : i == pipIndex && failed ? StepStatus::Failure
                                                  : StepStatus::Success);
        step->EnableClass("fte-step--present", i == pipIndex + 1);
        ++i;
    }
}

void FTEGameplayPipHint::SetData(const std::string& text, PipIconType type) {
    _text = text;
    _type = type;
    if (IsBound()) UpdateElement();
}

void FTEGameplayPipHint::UpdateElement() {
    if (auto* const label = Q<OutlinedLabel>()) label->SetText(_text);
    if (auto* const step = Q<FTEGameplayPipStep>()) step->SetType(_type);
}

}  // namespace ui
