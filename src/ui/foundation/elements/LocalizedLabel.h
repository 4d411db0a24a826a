#pragma once

#include "toolkit/controls/Label.h"

namespace ui {

/// Shows the text that a key has in the player's language, or the key itself as long as no one
/// looks texts up.
class LocalizedLabel : public toolkit::Label {
public:
    /// Finds the text of a key and calls back with it, at once or later.
    using Lookup = std::function<void(const std::string& key,
                                      std::function<void(const std::string& text)> found)>;
    /// For all labels: one that is attached later, or given a new key, uses it.
    static void SetGetLocalizedTextForKey(Lookup lookup);

    LocalizedLabel();

    const std::string& LocalizationKey() const { return _key; }
    void SetLocalizationKey(const std::string& key);
    /// Only kept, for the layout editor.
    std::string FallbackText;

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

private:
    void Refresh();

    std::string _key;
};

}  // namespace ui
