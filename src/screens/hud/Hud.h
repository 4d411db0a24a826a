#pragma once

#include "engine/core/SceneBehaviourWithSubscriptions.h"
#include "ui/foundation/elements/HudSection.h"

namespace ui {

/// The root of a fight's HUD. It shows and hides the sections in the documents below its node, as
/// the store specifies, and passes each state of the match on to them. While it exists, tweens keep
/// their speed even if the fight is slowed down or paused.
class Hud final : public engine::SceneBehaviourWithSubscriptions {
public:
    OBJECT_FIELDS(Hud, Component)

    /// Returns null if there is no fight.
    static Hud* Instance();
    static void SetVisibility(bool visible);

    /// Finds the elements that match a path of names separated by spaces.
    std::vector<toolkit::Element*> GetElementsByNameWithAncestry(const std::string& names) const;
    /// Passes the state on to the sections. Transitions to an earlier state are stopped.
    void UpdateState(const std::string& state);

    void OnStart() override;
    void Dispose() override;

private:
    std::vector<std::shared_ptr<HudSection>> _sections;
    toolkit::ElementPtr _root;  // root of the first document
    int _pendingTransitions = 0;
};

/// A section whose elements can be hidden through the store, for example by tutorials.
class TrovHudSection : public HudSection {
public:
    /// Hides the elements of the class "tutorial-disable" that aren't in `names`.
    void ToggleAllElementsExcept(bool visible, const std::vector<std::string>& names) override;

protected:
    void SubscribeToHudVisibility();

private:
    void HideOnly(const std::vector<std::string>& names);

    std::vector<std::string> _hidden;
};

}  // namespace ui
