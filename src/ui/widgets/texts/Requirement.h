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
    std::string RequirementStatus;  ///< the progress, if it is known
};

/// A condition for unlocking something. Its parts are "check", the rich text in
/// "requirement-label", and the label "requirement-status".
class Requirement final : public VisualElementWithSubscriptions {
public:
    void SetData(const RequirementData& data);
};

/// A list of conditions, each an instance of the document "Requirement".
class RequirementList final : public VisualElementWithSubscriptions {
public:
    void SetData(const std::vector<RequirementData>& requirements);
};

class TeamPowerData : public VisualElementDataWithComputedProperties {
public:
    void UpdateComputedProperties() override;

    UI_PROP(int, Power)
    /// The power as a formatted text.
    UI_PROP(std::string, PowerLabel, "0")
    UI_PROP(std::string, Label)
};

/// Shows the power of a team, in labels that its document binds.
class TeamPower final : public VisualElementWithEditorConfigSwitch<TeamPowerData> {};

}  // namespace ui
