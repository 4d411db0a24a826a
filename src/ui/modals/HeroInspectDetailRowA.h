#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptions.h"

namespace ui {

/// A detail of a hero: the "icon" and the labels "title" and "detail-description".
class HeroInspectDetailRowA : public VisualElementWithSubscriptions {
public:
    /// A style class.
    void SetIcon(const std::string& iconClass);
    void SetTitle(const std::string& title);
    void SetDescription(const std::string& description);

private:
    std::string _iconClass;
};

}  // namespace ui
