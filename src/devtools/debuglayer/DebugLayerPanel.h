#pragma once

#include "devtools/panels/IDebugMenuPanel.h"

namespace toolkit {
class Label;
}

namespace devtools {

/// A small panel over the running game. Its title is also its name. Derived classes subscribe in
/// `OnAttach` and add the subscriptions to `Subs`, which ends them when the panel is removed.
class DebugLayerPanel : public DebugPanel {
public:
    explicit DebugLayerPanel(std::string title, Heading heading = Heading::None);

protected:
    /// Called in each frame while the panel is open and its frame is visible, even if the panel has
    /// hidden itself.
    virtual void Refresh() {}

    toolkit::Label& AddText(const std::string& text = {}, toolkit::Atom className = {});
};

}  // namespace devtools
