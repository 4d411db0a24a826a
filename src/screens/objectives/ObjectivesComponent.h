#pragma once

#include "ui/core/store/FightRecords.h"
#include "ui/foundation/elements/VisualElementWithSubscriptions.h"

namespace ui {

/// The short list of things to do that the store keeps, each with a box to tick. They stand in the
/// part "checklist-container".
class ObjectivesComponent final : public VisualElementWithSubscriptions {
public:
    static void AddObjective(Objective objective);
    /// The first one that is the same, if there is one.
    static void RemoveObjective(const Objective& objective);

protected:
    void Bind() override;

private:
    void Show(const std::vector<Objective>& objectives);
};

}  // namespace ui
