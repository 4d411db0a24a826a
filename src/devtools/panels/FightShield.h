#pragma once

#include "engine/core/Object.h"
#include "ui/foundation/services/UIManager.h"

namespace devtools {

/// Keeps fingers that touch an element from the fight below, and from the next one, too.
class FightShield {
public:
    /// Once a frame.
    void Hold(toolkit::Element& element) {
        auto* const fight = ui::UIManager::Instance();
        if (!fight || _shielded) return;
        fight->RegisterInputBlocker(element);
        _shielded = fight;
    }

private:
    engine::Ref<ui::UIManager> _shielded;  // null again once that fight is left
};

}  // namespace devtools
