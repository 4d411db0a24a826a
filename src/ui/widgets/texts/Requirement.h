#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"

namespace economy::objectives {
class ObjectiveWithState;
}

namespace ui {

struct RequirementData {
    static RequirementData FromObjective(const economy::objectives::ObjectiveWithState& objective);

    bool IsComplete = false;
    std::string RequirementLabel;   ///< a rich text
    std::string RequirementStatus;  ///< how far it has come, if that is known
};

/// A condition of something that is locked. Its parts are "check", the rich text in
/// "requirement-label", and the label "requirement-status".
class Requirement final : public VisualElementWithSubscriptions {
public:
    void SetData(const RequirementData& data);
};

/// A "Requirement" document for each condition, one below the other.
class RequirementList final : public VisualElementWithSubscriptions {
public:
    void SetData(const std::vector<RequirementData>& requirements);
};

class TeamPowerData : public VisualElementDataWithComputedProperties {
public:
    void UpdateComputedProperties() override;

    UI_PROP(int, Power)
    /// The power as the player reads it.
    UI_PROP(std::string, PowerLabel, "0")
    UI_PROP(std::string, Label)
};

/// How strong a team is. Its document binds the labels.
class TeamPower final : public VisualElementWithEditorConfigSwitch<TeamPowerData> {};

}  // namespace ui
