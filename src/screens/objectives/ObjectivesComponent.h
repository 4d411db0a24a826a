#pragma once

#include "ui/core/store/FightRecords.h"
#include "ui/foundation/elements/VisualElementWithSubscriptions.h"

namespace ui {

/// A line with a check box, whose check mark is the child "icon", and a label. Players can't change
/// it.
class ObjectivesCheckbox final : public VisualElementWithSubscriptions {
public:
    void SetData(bool isChecked, const std::string& text);
    void ToggleCheckbox() { SetChecked(!_isChecked); }
    bool IsChecked() const { return _isChecked; }

private:
    void SetChecked(bool isChecked);

    bool _isChecked = false;
};

/// Shows the store's short list of things to do in "checklist-container", each with a check box.
class ObjectivesComponent final : public VisualElementWithSubscriptions {
public:
    static void AddObjective(Objective objective);
    /// Removes the first objective that equals `objective`, if there is one.
    static void RemoveObjective(const Objective& objective);
    /// The list must have an objective at this index.
    static void RemoveObjective(size_t index);

protected:
    void Bind() override;

private:
    void Show(const std::vector<Objective>& objectives);
};

}  // namespace ui
