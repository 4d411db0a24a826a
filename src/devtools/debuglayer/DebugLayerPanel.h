#pragma once

#include "devtools/panels/IDebugMenuPanel.h"

namespace toolkit {
class Label;
}

namespace devtools {

/// One of the small panels that lie over the running game. Its title is its name. Derived classes
/// subscribe in `OnAttach`, into `Subs`, which ends when the panel leaves.
class DebugLayerPanel : public DebugPanel {
public:
    explicit DebugLayerPanel(std::string title, Heading heading = Heading::None);

protected:
    /// Called in each frame in which the panel is open and its place can be seen, even where the
    /// panel has hidden itself.
    virtual void Refresh() {}

    toolkit::Label& AddText(const std::string& text = {}, toolkit::Atom className = {});
};

}  // namespace devtools
