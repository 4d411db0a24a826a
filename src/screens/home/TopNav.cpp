/*
 * Builds a row of menu items and lays a highlight over the selected one by copying its text and
 * horizontal position. A press only animates the label, plays a sound and reports the section
 * index; moving the highlight is left to a call of HighlightMenu.
 */
#include "screens/home/TopNav.h"

#include "toolkit/controls/Button.h"
#include "toolkit/controls/Label.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/services/AudioEvents.h"

namespace ui {

void TopNav::Bind() {
    // The highlight's position depends on the items' layout, which comes later.
    AddSubscription(MustQ(*this, "container").On<toolkit::GeometryEvent>([this](auto&) {
        HighlightMenu(_curIndex);
    }));
    HighlightMenu(_curIndex);
}

void TopNav::ClearMenu() { MustQ(*this, "container").Clear(); }

void TopNav::AddMenuItem(const std::string& title, int sectionIndex) {
    Element& container = MustQ(*this, "container");
    const auto item = std::make_shared<Element>();
    item->AddClass("menu-item");
    // The first item finds the container empty and so gets no divider.
    item->EnableClass("has-divider", !container.Children().empty());
    const auto label = std::make_shared<toolkit::Label>(title);
    label->SetName("label");
    const auto button = std::make_shared<toolkit::Button>();
    button->SetName("button");
    button->AddClass("invisible-button");
    button
        ->OnClicked([this, text = label.get(), sectionIndex] {
            MarbolenTween::ScaleFromTo(*text, 0.15f, 0.85f, 1);
            PlayAudioEvent("event:/Sfx/_UI/Home/UI_Home_Tab_Select");
            // Runs a copy, so the callback may be replaced while it runs.
            if (const auto callback = OnTopNavPressedCallback) callback(sectionIndex);
        })
        .Keep();
    item->Add(label);
    item->Add(button);
    container.Add(item);
}

void TopNav::HighlightMenu(int index) {
    // Stored even if out of range, so an index set before the items exist takes effect at the next
    // layout change.
    _curIndex = index;
    const auto& items = MustQ(*this, "container").Children();
    Element& highlight = MustQ(*this, "highlight");
    const bool isShown = index >= 0 && index < std::ssize(items);
    SetVisible(&highlight, isShown);
    if (!isShown) return;
    if (auto* const label = highlight.Q<toolkit::Label>()) {
        label->SetText(MustQ<toolkit::Label>(*items[index], "label").Text());
    }
    highlight.InlineStyle().SetLeft(toolkit::Length(items[index]->Layout().x));
}

}  // namespace ui
