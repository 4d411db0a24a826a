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

void RowOfButtons::ClearButtons() {
    Clear();
    _buttons.clear();
}

MarbolenTween::Sequence RowOfButtons::Show() {
    MarbolenTween::CancelAnim(_animShowHide);
    const auto sequence = _animShowHide = MarbolenTween::MarbolenTweenSequence();
    sequence->Insert(0, MarbolenTween::FadeFromTo(*this, 0, 1, 0.05f));
    for (size_t i = 0; i < _buttons.size(); ++i) {
        sequence->Insert(0, _buttons[i]->Show(false, 0.1f * static_cast<float>(i)));
    }
    return sequence;
}

MarbolenTween::Sequence RowOfButtons::Hide(bool skipAnim) {
    MarbolenTween::CancelAnim(_animShowHide);
    const auto sequence = _animShowHide = MarbolenTween::MarbolenTweenSequence();
    for (size_t i = 0; i < _buttons.size(); ++i) {
        sequence->Insert(0, _buttons[i]->Hide(false, 0.12f * static_cast<float>(i)));
    }
    if (skipAnim) sequence->Complete();
    return sequence;
}

void RowOfButtons::Dispose() {
    EndAnim(_animShowHide, true);
    VisualElementWithSubscriptions::Dispose();
}

}  // namespace ui
