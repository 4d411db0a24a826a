/*
 * Shows text fetched by key through one lookup function that all labels share. Refresh runs when
 * the label is attached to a panel and when its key changes, so a key set before attachment is
 * looked up later.
 */
#include "ui/foundation/elements/LocalizedLabel.h"

#include "toolkit/core/Attributes.h"
#include "ui/foundation/elements/WhileAlive.h"

namespace ui {

namespace {
LocalizedLabel::Lookup& CurrentLookup() {
    static LocalizedLabel::Lookup lookup;
    return lookup;
}
}  // namespace

void LocalizedLabel::SetGetLocalizedTextForKey(Lookup lookup) {
    CurrentLookup() = std::move(lookup);
}

LocalizedLabel::LocalizedLabel() {
    On<toolkit::AttachEvent>([this](auto&) { Refresh(); }).Keep();
}

void LocalizedLabel::SetLocalizationKey(const std::string& key) {
    if (key == _key) return;
    _key = key;
    Refresh();
}

void LocalizedLabel::Refresh() {
    if (!GetPanel()) return;
    if (!CurrentLookup()) return SetText(_key);
    // The lookup may answer after this call has returned. Until then the label keeps its old text.
    CurrentLookup()(_key, WhileAlive(*this, [this](const std::string& text) { SetText(text); }));
}

void LocalizedLabel::DeclareAttributes(toolkit::Attributes& attributes) const {
    Label::DeclareAttributes(attributes);
    attributes.Add("localization-key", &LocalizedLabel::SetLocalizationKey);
    attributes.Add<std::string>("fallback-text", [](Element& element, const std::string& text) {
        static_cast<LocalizedLabel&>(element).FallbackText = text;
    });
}

}  // namespace ui
