#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptions.h"

namespace ui {

/// A row of small images, in its part "icons".
class IconRow : public VisualElementWithSubscriptions {
public:
    /// Returns the image keys.
    std::vector<std::string> IconNames() const;
    int IconCount() const { return static_cast<int>(_icons.size()); }
    bool HasIcon(const std::string& iconName) const;
    void AddIcon(const std::string& icon, bool allowDuplicates = true);
    void AddIcons(const std::vector<std::string>& icons, bool allowDuplicates = true);
    void ClearIcons();

private:
    std::vector<toolkit::ElementPtr> _icons;
};

}  // namespace ui
