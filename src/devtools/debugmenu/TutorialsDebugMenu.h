#pragma once

#include "devtools/panels/IDebugMenuPanel.h"
#include "pursuits/tutorials/TutorialsManager.h"
#include "ui/foundation/elements/VisualElementWithSubscriptions.h"

namespace devtools {

/// Lists all tutorials with their stages and steps. Pressing a step starts it. The player's current
/// steps are highlighted.
class TutorialsDebugMenu final : public ui::VisualElementWithSubscriptions, public IDebugMenuPanel {
public:
    /// Adds the panel "Tutorials".
    static TutorialsDebugMenu& AddToDebugMenu(IDebugMenuPanel& debugMenu);

    /// Shows only the entries whose names contain the text, with their parents and descendants.
    void SetSearchFilter(std::string text);

protected:
    void OnAttach() override;
    toolkit::Element& Container() override { return *this; }

private:
    struct Step {
        std::string ID;
        toolkit::Element* Row;
    };
    struct Stage {
        std::string ID;
        DebugPanel* Panel;
        std::vector<Step> Steps;
    };
    struct Tutorial {
        pursuits::TutorialAssetID ID;
        DebugPanel* Panel;
        std::vector<Stage> Stages;
    };

    void OnTutorials(const pursuits::TutorialsManager& manager);
    void CreateGUI(const pursuits::TutorialsManager::Assets& tutorials);
    void MarkActiveSteps(const pursuits::TutorialsManager::Progresses& progresses);
    void FilterTutorials();

    pursuits::TutorialsManager::Assets _assets;
    std::vector<Tutorial> _tutorials;
    std::string _searchFilter;
    base::Subscription _changes;
};

}  // namespace devtools
