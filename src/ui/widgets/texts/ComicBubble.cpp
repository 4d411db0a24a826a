/*
 * Keeps the text, tail, size and offset of a bubble in fields and turns them into style classes,
 * label text and positions. Setters may run before the parts exist, because `UpdateElement`
 * applies all the stored values again.
 */
#include "ui/widgets/texts/ComicBubble.h"

#include "base/Text.h"
#include "toolkit/controls/Documents.h"
#include "ui/widgets/texts/LineHeightLabel.h"

namespace ui {

namespace {

// Indexed by `TailPosition`, so the order must match the enum. Some positions share a class:
// `TopRight` and `RightTop` both use "top-right".
constexpr const char* Tails[] = {"top-left",
                                 "top",
                                 "top-right",
                                 "top-right",
                                 "right",
                                 "bottom-right",
                                 "bottom-right",
                                 "bottom",
                                 "bottom-left",
                                 "top-left",
                                 "left",
                                 "bottom-left",
                                 "none",
                                 "top-mid-left",
                                 "top-mid-right",
                                 "bottom-mid-left",
                                 "bottom-mid-right",
                                 "none"};
// Indexed by `BubbleSize`, in the order of the enum.
constexpr const char* Sizes[] = {"small", "medium", "large", "wide"};

std::string TailClass(TailPosition tail) {
    return std::string("bubble-tail--") + Tails[static_cast<int>(tail)];
}
std::string SizeClass(BubbleSize size) {
    return std::string("bubble--") + Sizes[static_cast<int>(size)];
}

}  // namespace

void ComicBubble::Bind() {
    _label = Q<LineHeightLabel>("bubble__label");
    if (!_label) {
        const auto label = std::make_shared<LineHeightLabel>();
        label->SetName("bubble__label");
        // The tree keeps the new label alive; `_label` is only a plain pointer to it.
        Add(label);
        _label = label.get();
    }
    TrovVisualElement::Bind();
}

void ComicBubble::SetTailPosition(TailPosition position) {
    // The old class is removed before the new one is added, so setting the same position again
    // still leaves its class in place. `UpdateElement` relies on this to apply the initial values.
    RemoveClass(TailClass(std::exchange(_tail, position)));
    AddClass(TailClass(_tail));
}

void ComicBubble::SetSize(BubbleSize size) {
    RemoveClass(SizeClass(std::exchange(_size, size)));
    AddClass(SizeClass(_size));
}

void ComicBubble::SetText(const std::string& text) {
    _text = text;
    const size_t length = base::CountCharacters(text);
    // Up to 60 characters are small, 61 to 80 medium, and more are large. This replaces a size
    // that was set earlier, and `Wide` is never chosen here, so it must be set after the text.
    SetSize(length < 61 ? BubbleSize::Small : length < 81 ? BubbleSize::Medium : BubbleSize::Large);
    // Before binding there is no label to write to; the stored text is applied by `UpdateElement`.
    if (IsBound()) _label->SetText(_text);
}

void ComicBubble::SetOffset(float x, float y) {
    _x = x;
    _y = y;
    if (auto* const holder = Q("bubble__holder")) {
        holder->InlineStyle().SetLeft(_x);
        holder->InlineStyle().SetTop(_y);
    }
}

void ComicBubble::UpdateElement() {
    SetTailPosition(_tail);
    SetSize(_size);
    _label->SetText(_text);
    SetOffset(_x, _y);
}

void ComicBubble::DeclareAttributes(toolkit::Attributes& attributes) const {
    TrovVisualElement::DeclareAttributes(attributes);
    attributes.Add("bubble-tail-position", &ComicBubble::SetTailPosition);
    attributes.Add("size", &ComicBubble::SetSize);
}

}  // namespace ui
