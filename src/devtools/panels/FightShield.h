#pragma once

#include "engine/core/Object.h"
#include "ui/foundation/services/UIManager.h"

namespace devtools {

/// Keeps touches on an element from reaching the fight below it. Works for later fights, too.
class FightShield {
public:
    /// Call it once a frame.
    void Hold(toolkit::Element& element) {
        auto* const fight = ui::UIManager::Instance();
        if (!fight || _shielded) return;
        fight->RegisterInputBlocker(element);
        _shielded = fight;
    }

private:
    engine::Ref<ui::UIManager> _shielded;  // null again once the fight has been left
};

}  // namespace devtools
