#pragma once

#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "devtools/panels/FightShield.h"
#include "engine/core/SceneBehaviourWithSubscriptions.h"
#include "game/fight/CombatLog.h"
#include "toolkit/controls/Button.h"
#include "toolkit/controls/ScrollView.h"

namespace devtools {

/// Shows the combat log of the current or latest fight. While the panel is open, a local fight is
/// paused; online fights go on. The preferences save which types of events are visible.
class CombatLogPanel final : public engine::SceneBehaviourWithSubscriptions {
public:
    /// Null if there is none.
    static CombatLogPanel* Instance();
    /// Creates a panel that persists across scene changes.
    static CombatLogPanel& Create();

    bool Show() const { return _isShown; }
    void SetShow(bool show);
    void ToggleShow() { SetShow(!_isShown); }

    void OnEnable() override;
    void LateUpdate() override;
    void OnDisable() override { ClearSubscriptions(); }

private:
    using Type = simulation::CombatLogEventType;

    void AddTypes(toolkit::Element& types);
    void Follow(std::shared_ptr<const game::CombatLog> log);
    void UpdateDisplay();
    void SetPaused(bool isPaused);

    toolkit::Element* _root = nullptr;
    toolkit::ScrollView* _events = nullptr;
    toolkit::Toggle* _pause = nullptr;
    std::map<Type, toolkit::Toggle*> _types;
    bool _isShown = false;
    FightShield _shield;

    std::shared_ptr<const game::CombatLog> _log;
    std::vector<toolkit::Element*> _entries;  // in the order of the log's records
    std::optional<float> _timeScale;          // as it was before this panel paused the fight
};

}  // namespace devtools
