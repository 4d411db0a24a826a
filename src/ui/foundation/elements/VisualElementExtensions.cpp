/*
 * Changes elements through their inline style, class list and children, and finds them by name.
 * The helpers keep no state of their own: what must be remembered, such as the class to remove
 * next time, lives in the caller's string or in a scheduled callback. Showing and hiding go
 * through `SetVisible`, which accepts null, so results of a failed lookup can be passed on
 * directly.
 */
#include "ui/foundation/elements/VisualElementExtensions.h"

#include <algorithm>

#include "base/Text.h"
#include "toolkit/controls/Documents.h"
#include "toolkit/controls/Label.h"
#include "ui/foundation/UserInterface.h"

namespace ui {
inline namespace VisualElementExtensions {

using toolkit::Element;
using toolkit::Length;

void SetVisible(Element* element, bool visible) {
    if (!element) return;
    // Showing writes an inline `Flex` instead of removing the inline value, so it also overrides a
    // style sheet that hides the element.
    element->InlineStyle().SetDisplay(visible ? toolkit::Display::Flex : toolkit::Display::None);
}

void Show(Element* element) { SetVisible(element, true); }
void Hide(Element* element) { SetVisible(element, false); }

void WriteText(Element& parent, const std::string& label, const std::string& text) {
    if (auto* const shown = parent.Q<toolkit::Label>(label)) shown->SetText(text);
}

void ShowText(Element& parent, const std::string& label, const std::string& text) {
    WriteText(parent, label, text);
    SetVisible(parent.Q<toolkit::Label>(label), !text.empty());
}

void SetVisibleRecursive(Element* element, bool visible) {
    if (!element) return;
    // Each descendant gets an inline display of its own, so showing also brings back those that
    // were hidden one by one.
    element->Walk([visible](Element& each) {
        SetVisible(&each, visible);
        return true;
    });
}

Element& AddInstance(Element& container, const std::string& document) {
    const auto instance = UserInterface::Current().Documents().Instantiate(document);
    if (!instance) throw base::Exception("There is no layout document \"" + document + "\"");
    container.Add(instance);
    // The reference relies on the container keeping the instance once the local pointer is gone.
    return *instance;
}

std::vector<Element*> GetElementsByName(Element& parent, const std::string& names) {
    // Holds the matches for the path so far. For "a b" it goes from the parent to each "a" below
    // it, then to each "b" below those. Duplicates stay: if one "a" lies within another, a "b"
    // below both is listed twice.
    std::vector<Element*> found{&parent};
    for (const std::string_view name : base::Split(names, ' ')) {
        std::vector<Element*> next;
        for (Element* element : found) {
            const auto below = element->All(name);
            next.insert(next.end(), below.begin(), below.end());
        }
        found = std::move(next);
    }
    return found;
}

Element* VisualElementFromTemplate(Element* element) {
    // The cast of a null element also fails, so null is returned unchanged.
    if (!dynamic_cast<toolkit::TemplateInstance*>(element)) return element;
    if (element->ChildCount() != 1) {
        throw base::Exception("Item template must have only one root element");
    }
    return element->Children().front().get();
}

void SwapInClassList(Element& element, const std::string& to, const std::vector<std::string>& all) {
    for (const std::string& name : all) element.EnableClass(name, name == to);
}

void ReplaceClass(Element* element, std::string& current, std::string next) {
    if (element) element->RemoveClass(current);
    current = std::move(next);
    if (element) element->AddClass(current);
}

void PulseClass(Element& element, const std::string& pulse, const std::string& reset) {
    element.RemoveClass(pulse);
    element.AddClass(reset);
    // Adding the class back at once would leave the resolved style as it was, and no transition
    // would start. The names are copied because the callback runs after this function has
    // returned.
    element.Schedule([&element, pulse, reset](toolkit::TimerState) {
        element.AddClass(pulse);
        element.RemoveClass(reset);
    });
}

Element& AbsoluteFill(Element& element) {
    element.InlineStyle().SetPosition(toolkit::Position::Absolute);
    element.InlineStyle().SetInset(Length(0));
    return element;
}

Element& AbsoluteAt(Element& element, float left, float top) {
    toolkit::Style& style = element.InlineStyle();
    style.SetPosition(toolkit::Position::Absolute);
    style.SetLeft(Length(left));
    style.SetTop(Length(top));
    return element;
}

Element& AbsoluteCenteredAt(Element& element, float left, float top) {
    // Percentages refer to the element's own size, so the given point becomes its center: 200 by
    // 100 pixels at (300, 200) cover 200 to 400 across and 150 to 250 down.
    element.InlineStyle().SetTranslate(
        toolkit::Translation{Length::Percent(-50), Length::Percent(-50)});
    return AbsoluteAt(element, left, top);
}

void SetBackgroundImage(Element& element, const toolkit::ImagePtr& image) {
    element.InlineStyle().SetBackgroundImage(image);
}

void ClearBackgroundImage(Element& element) { SetBackgroundImage(element, nullptr); }

void Blur(Element& element, float radius) {
    element.InlineStyle().SetBlur(radius >= 1 ? std::optional(radius) : std::nullopt);
}

void Grayscale(Element& element, float fraction) {
    // 0.005 sets no filter, 0.3 is used as it is, and 1.5 is capped at 1.
    element.InlineStyle().SetGrayscale(fraction >= 0.01f ? std::optional(std::min(fraction, 1.f))
                                                         : std::nullopt);
}

}  // namespace VisualElementExtensions
}  // namespace ui
