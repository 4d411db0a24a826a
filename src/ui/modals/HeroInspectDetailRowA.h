#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptions.h"

namespace ui {

/// One detail of a hero: the element "icon" and the labels "title" and "detail-description".
class HeroInspectDetailRowA : public VisualElementWithSubscriptions {
public:
    /// Sets the icon by its style class.
    void SetIcon(const std::string& iconClass);
    void SetTitle(const std::string& title);
    void SetDescription(const std::string& description);

private:
    std::string _iconClass;
};

}  // namespace ui
