#include "ui/widgets/buttons/ButtonOfParts.h"

#include "engine/device/Log.h"
#include "ui/foundation/UserInterface.h"

namespace ui {

MarbolenTween::Sequence ButtonOfParts::Play(AddTweens add, bool skipAnim, float delay) {
    MarbolenTween::CancelAnim(_animShowHide);
    const auto sequence = _animShowHide = MarbolenTween::MarbolenTweenSequence();
    (this->*add)(*sequence, delay);
    if (skipAnim) sequence->Complete();
    return sequence;
}

MarbolenTween::Sequence ButtonOfParts::Show(bool skipAnim, float delay) {
    return Play(&ButtonOfParts::AddShowTweens, skipAnim, delay);
}

MarbolenTween::Sequence ButtonOfParts::Hide(bool skipAnim, float delay) {
    return Play(&ButtonOfParts::AddHideTweens, skipAnim, delay);
}

void ButtonOfParts::Dispose() {
    EndAnim(_animShowHide, true);
    VisualElementWithSubscriptions::Dispose();
}

RowOfButtons::Element* RowOfButtons::AddInstance(const std::string& document) {
    const toolkit::TemplatePtr layout = UserInterface::Current().Documents().Layout(document);
    if (!layout) {
        engine::Log::Error("Failed to load TheButton from addressables.");
        return nullptr;
    }
    const toolkit::ElementPtr instance = layout->Instantiate();
    Add(instance);
    return instance.get();
}

MarbolenTween::Sequence RowOfButtons::Show() {
    MarbolenTween::CancelAnim(_animShowHide);
    const auto sequence = _animShowHide = MarbolenTween::MarbolenTweenSequence();
    sequence->Insert(0, MarbolenTween::FadeFromTo(*this, 0, 1, 0.05f));
    float delay = 0;
    for (auto* const button : All<ButtonOfParts>()) {
        sequence->Insert(0, button->Show(false, std::exchange(delay, delay + 0.1f)));
    }
    return sequence;
}

MarbolenTween::Sequence RowOfButtons::Hide(bool skipAnim) {
    MarbolenTween::CancelAnim(_animShowHide);
    const auto sequence = _animShowHide = MarbolenTween::MarbolenTweenSequence();
    float delay = 0;
    for (auto* const button : All<ButtonOfParts>()) {
        sequence->Insert(0, button->Hide(false, std::exchange(delay, delay + 0.12f)));
    }
    if (skipAnim) sequence->Complete();
    return sequence;
}

void RowOfButtons::Dispose() {
    EndAnim(_animShowHide, true);
    VisualElementWithSubscriptions::Dispose();
}

}  // namespace ui
