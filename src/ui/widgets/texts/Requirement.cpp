/*
 * Turns the state of objectives into plain data and shows that data in requirement rows, one
 * document instance for each entry of a list. It also formats the power of a team whenever its
 * computed properties are updated.
 */
#include "ui/widgets/texts/Requirement.h"

#include "base/CompositeFormat.h"
#include "economy/objectives/ObjectiveWithState.h"
#include "toolkit/controls/Documents.h"
#include "toolkit/controls/Label.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/texts/RichTextElement.h"

namespace ui {

RequirementData RequirementData::FromObjective(
    const economy::objectives::ObjectiveWithState& objective) {
    using economy::objectives::ObjectiveState;
    // An objective that can be claimed already counts as complete, whatever its state says. With 2
    // of 5 steps done the status reads "2/5", the two halves in different colors.
    return {.IsComplete = objective.CanClaim() || objective.State() == ObjectiveState::Complete,
            .RequirementLabel = objective.Title(),
            .RequirementStatus =
                base::CompositeFormat("<color=#86FFCC>{0}</color><color=#B5D3FF>/{1}</color>",
                                      objective.CompletedSteps(), objective.NumSteps())};
}

void Requirement::SetData(const RequirementData& data) {
    SetVisible(Q("check"), data.IsComplete);
    auto* const label = TryQFromInstance<RichTextElement>(*this, "requirement-label");
    // An empty text leaves the label as it is.
    if (label && !data.RequirementLabel.empty()) {
        label->SetRichText(data.RequirementLabel, "rich-plaintext");
    }
    ShowText(*this, "requirement-status", data.RequirementStatus);
}

void RequirementList::SetData(const std::vector<RequirementData>& requirements) {
    Clear();
    for (const RequirementData& requirement : requirements) {
        Element& row = AddInstance(*this, "Requirement");
        // Compares addresses, not contents, so exactly the last row goes without the class. This
        // needs the loop variable to be a reference; a copy would never match.
        row.EnableClass("requirement-row", &requirement != &requirements.back());
        MustQ<Requirement>(row).SetData(requirement);
    }
}

void TeamPowerData::UpdateComputedProperties() {
    SetPowerLabel(StringUtils::FormatNumber(Power()));
}

}  // namespace ui
