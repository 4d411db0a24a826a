#pragma once

#include "engine/core/Component.h"
#include "toolkit/core/Panel.h"

namespace ui {

/// Shows a layout document while it is enabled. Each time it is enabled it creates a new instance.
/// Documents with the same panel settings share a panel. Components that use the document's
/// elements must come after this one on their node.
class UIDocument final : public engine::Component {
public:
    std::string Layout;  ///< the key of the layout document
    toolkit::PanelSettings PanelSettings;
    float SortOrder = 0;
    OBJECT_FIELDS(UIDocument, Component, Layout, PanelSettings, SortOrder)

    /// Null while disabled, or if the layout document doesn't exist.
    const toolkit::ElementPtr& Root() const { return _root; }
    toolkit::Panel& Panel() const;

    void OnEnable() override;
    void OnDisable() override;

private:
    toolkit::ElementPtr _root;
};

}  // namespace ui
