#pragma once

#include "engine/core/SceneBehaviourWithSubscriptions.h"
#include "ui/foundation/elements/HudSection.h"

namespace ui {

/// The root of a fight's HUD. The sections in the documents below its node come and go together, as
/// the store says, and follow the match from state to state. While it is there, animations don't
/// wait for a fight that is slow or paused.
class Hud final : public engine::SceneBehaviourWithSubscriptions {
public:
    OBJECT_FIELDS(Hud, Component)

    /// Null without a fight.
    static Hud* Instance();
    static void SetVisibility(bool visible);

    /// Along a path of names with blanks between them.
    std::vector<toolkit::Element*> GetElementsByNameWithAncestry(const std::string& names) const;
    /// Doesn't wait for what still goes to an earlier state.
    void UpdateState(const std::string& state);

    void OnStart() override;
    void Dispose() override;

private:
    std::vector<std::shared_ptr<HudSection>> _sections;
    toolkit::ElementPtr _root;  // of the first document
    int _pendingTransitions = 0;
};

/// A section whose elements can be hidden by the store, as tutorials do.
class TrovHudSection : public HudSection {
public:
    /// Hides those too that aren't named, among the elements of the class "tutorial-disable".
    void ToggleAllElementsExcept(bool visible, const std::vector<std::string>& names) override;

protected:
    void SubscribeToHudVisibility();

private:
    void HideOnly(const std::vector<std::string>& names);

    std::vector<std::string> _hidden;
};

}  // namespace ui
