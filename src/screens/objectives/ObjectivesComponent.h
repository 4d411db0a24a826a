#pragma once

#include "ui/core/store/FightRecords.h"
#include "ui/foundation/elements/VisualElementWithSubscriptions.h"

namespace ui {

/// Shows the store's short list of things to do in "checklist-container", each with a check box.
class ObjectivesComponent final : public VisualElementWithSubscriptions {
public:
    static void AddObjective(Objective objective);
    /// Removes the first objective that equals `objective`, if there is one.
    static void RemoveObjective(const Objective& objective);

protected:
    void Bind() override;

private:
    void Show(const std::vector<Objective>& objectives);
};

}  // namespace ui
