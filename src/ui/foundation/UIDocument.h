#pragma once

#include "engine/core/Component.h"
#include "toolkit/core/Panel.h"

namespace ui {

/// Shows a layout document while it is enabled, each time a new instance of it. Documents with the
/// same panel settings lie in one panel. Components that work with its elements come after it.
class UIDocument final : public engine::Component {
public:
    std::string Layout;  ///< the document's key
    toolkit::PanelSettings PanelSettings;
    float SortOrder = 0;
    OBJECT_FIELDS(UIDocument, Component, Layout, PanelSettings, SortOrder)

    /// None while it isn't enabled, or without a document.
    const toolkit::ElementPtr& Root() const { return _root; }
    toolkit::Panel& Panel() const;

    void OnEnable() override;
    void OnDisable() override;

private:
    toolkit::ElementPtr _root;
};

}  // namespace ui
