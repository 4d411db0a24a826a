#pragma once

#include "toolkit/controls/Label.h"

namespace ui {

/// A label that shows the text of a localization key in the player's language. Until a lookup is
/// set, it shows the key itself.
class LocalizedLabel : public toolkit::Label {
public:
    /// Looks up the text of a key and calls `found` with it, immediately or later.
    using Lookup = std::function<void(const std::string& key,
                                      std::function<void(const std::string& text)> found)>;
    /// Sets the lookup of all labels. A label uses it the next time that it is attached or gets a
    /// new key.
    static void SetGetLocalizedTextForKey(Lookup lookup);

    LocalizedLabel();

    const std::string& LocalizationKey() const { return _key; }
    void SetLocalizationKey(const std::string& key);
    /// Only stored, for the layout editor.
    std::string FallbackText;

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

private:
    void Refresh();

    std::string _key;
};

}  // namespace ui
