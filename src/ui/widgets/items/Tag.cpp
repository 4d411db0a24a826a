/*
 * Switches a tag between selected and unselected when it is clicked, and fills rows of tags from
 * texts or catalog ids. The setters for icon and label remember their value in a field, so that
 * UpdateElement can write both again later. A TagList turns ids into names first and then builds
 * one entry for each name.
 */
#include "ui/widgets/items/Tag.h"

#include "platform/catalogs/TagsManager.h"
#include "toolkit/controls/Label.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/services/AudioEvents.h"
#include "ui/widgets/base/TrovImage.h"

namespace ui {

namespace {

using Tween = PressTween;
constexpr Tween Down[] = {{"", Tween::Scale, {}, 0.93f, 0.15f}};
constexpr Tween Back[] = {{"", Tween::Scale, {}, 1, 0.15f}};
constexpr PressLook Look{.Down = Down, .Leave = Back, .Up = Back, .ClickSound = AudioEvents::Click};

}  // namespace

Tag::Tag() : _press(*this, Look) {
    _press.OnClick = [this] {
        SetSelected(!_selected);
        // The selection has changed already, so the callback can read the new state from
        // Selected(). It runs as a copy, so that it may assign ToggleCallback, for instance
        // through Init, without destroying the function that is running.
        if (const auto toggled = ToggleCallback) toggled();
    };
    SetSelected(false);
}

void Tag::UpdateElement() {
    SetIconAddress(_iconAddress);
    SetTagLabel(_tagLabel);
}

void Tag::SetStyle(TagStyle style) { EnableClass("tag--set-tag", style == TagStyle::setTag); }

void Tag::SetIconAddress(const std::string& key) {
    _iconAddress = key;
    EnableClass("tag--with-icon", !key.empty());
    auto* const icon = Q<TrovImage>();
    // An empty key removes the class but leaves the last image in the part.
    if (icon && !key.empty()) icon->SetImage(key);
}

void Tag::SetTagLabel(const std::string& text) {
    _tagLabel = text;
    if (auto* const label = Q<toolkit::Label>()) label->SetText(text);
}

void Tag::SetSelected(bool selected) {
    _selected = selected;
    EnableClass("tag--selected", selected);
    EnableClass("tag--unselected", !selected);
}

void Tag::SetDisabled(bool disabled) {
    _press.IsEnabled = !disabled;
    EnableClass("tag--disabled", disabled);
}

void Tag::Init(const std::string& text, std::function<void()> toggleCallback, bool value,
               const std::optional<base::Observable<bool>>& values) {
    // SetSelected doesn't call ToggleCallback, so setting up a tag isn't reported as a click.
    SetSelected(value);
    SetTagLabel(text);
    ToggleCallback = std::move(toggleCallback);
    // Without this, a tag that is set up again without `values` would still follow the earlier
    // ones.
    _values.End();
    if (values) _values = values->Subscribe([this](bool selected) { SetSelected(selected); });
}

void Tag::DeclareAttributes(toolkit::Attributes& attributes) const {
    TrovVisualElement::DeclareAttributes(attributes);
    attributes.Add("style", &Tag::SetStyle);
    attributes.Add("icon-address", &Tag::SetIconAddress);
    attributes.Add("tag-label", &Tag::SetTagLabel);
    attributes.Add("selected", &Tag::SetSelected);
    attributes.Add("disabled", &Tag::SetDisabled);
}

void TagList::InitializeTags(const std::vector<std::string>& tags) {
    Element* const container = Q("tag-list__container");
    if (!container) return;
    container->Clear();
    for (const std::string& text : tags) {
        if (_style == TagListStyle::Compact) {
            WriteText(AddInstance(*container, "buffInfoTag"), "BuffTagText", text);
            continue;
        }
        auto& tag = AddInstance<Tag>(*container);
        tag.SetDisabled(true);
        tag.SetTagLabel(text);
    }
}

void TagList::InitializeTagIds(const std::vector<std::string>& tagIds) {
    std::vector<std::string> names;
    if (const auto* const manager = GameUIManager::ManagerOfType<platform::TagsManager>()) {
        const auto tags = manager->TagMap();
        for (const std::string& id : tagIds) {
            if (const auto tag = tags.Find(id)) names.push_back(tag->Name());
        }
    }
    // Unknown ids are left out: of two ids with one unknown, one tag remains and the list is
    // visible. Without a TagsManager there are no names, which hides the list.
    SetVisible(this, !names.empty());
    InitializeTags(names);
}

void TagList::DeclareAttributes(toolkit::Attributes& attributes) const {
    TrovVisualElement::DeclareAttributes(attributes);
    attributes.Add("tag-style", &TagList::SetStyle);
}

}  // namespace ui
