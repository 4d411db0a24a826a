#pragma once

#include "engine/core/Object.h"
#include "toolkit/core/Panel.h"
#include "ui/foundation/services/UIManager.h"

namespace devtools {

/// Keeps touches on a layer from reaching the fight below it. Works for later fights, too.
class FightShield {
public:
    /// Call it once a frame with an element of the layer.
    void Hold(toolkit::Element& element) {
        auto* const fight = ui::UIManager::Instance();
        if (!fight || _shielded) return;
        // The menus of drop-downs are children of the panel's root.
        fight->RegisterInputBlocker(element.GetPanel()->Root());
        _shielded = fight;
    }

private:
    engine::Ref<ui::UIManager> _shielded;  // null again once the fight has been left
};

}  // namespace devtools
