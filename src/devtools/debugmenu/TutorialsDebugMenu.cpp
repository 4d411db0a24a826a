/*
 * Shows the tutorials of the current client as nested panels and keeps them in step with it.
 * Attaching subscribes to the store's client; its manager then delivers assets and progress.
 * Changed assets rebuild the elements, while changed progress just moves the highlight. The
 * records in `_tutorials` point into the element tree, so both must be replaced together. The
 * search text outlasts a rebuild and is applied again to the new elements.
 */
#include "devtools/debugmenu/TutorialsDebugMenu.h"

#include "base/Operators.h"
#include "game/tutorials/GameTutorialsManager.h"
#include "platform/core/Root.h"
#include "pursuits/assets/tutorials/client/tutorials.pb.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace devtools {

using pursuits::TutorialsManager;

TutorialsDebugMenu& TutorialsDebugMenu::AddToDebugMenu(IDebugMenuPanel& debugMenu) {
    DebugPanel& panel = debugMenu.AddPanel("Tutorials");
    const auto menu = std::make_shared<TutorialsDebugMenu>();
    // A plain pointer is enough for the callback, because the text box and the menu belong to the
    // same panel. The box is added first and so stands above the list.
    panel.AddTextBox("Search Filter", "", [filtered = menu.get()](const std::string& text) {
        filtered->SetSearchFilter(text);
    });
    panel.Container().Add(menu);
    return *menu;
}

void TutorialsDebugMenu::OnAttach() {
    // Each start of the game creates a new client.
    Subs.Add(ui::GameUIManager::Instance()
                 .Store.Select([](const ui::RootState& state) { return state.ZEKRoot.lock(); })
                 .Subscribe([this](const std::shared_ptr<platform::Root>& root) {
                     // There is no manager while the store has no client, or if the client's root
                     // doesn't offer one.
                     const auto* const manager =
                         root ? root->GetManagerOfType<TutorialsManager>() : nullptr;
                     // Ends the subscription to the previous manager first, since its callback
                     // holds a plain pointer to that manager.
                     _changes = {};
                     if (!manager) {
                         // Only an empty menu gets the message. An existing list stays, and
                         // repeated changes without a client don't add the label again.
                         if (ChildCount() == 0) AddLabel("ZEK is not initialized");
                         return;
                     }
                     // Shows the present state at once; the subscription below covers later
                     // changes.
                     OnTutorials(*manager);
                     _changes = manager->Changed().Subscribe(
                         [this, manager](auto) { OnTutorials(*manager); });
                 }));
}

void TutorialsDebugMenu::OnTutorials(const TutorialsManager& manager) {
    // The first condition matters when the assets are empty too: they equal the initial `_assets`,
    // but the message about the missing client must still be cleared away.
    if (_tutorials.empty() || _assets != manager.TutorialsAssets()) {
        CreateGUI(manager.TutorialsAssets());
    }
    // Needed even without a rebuild, as progress changes far more often than assets, and after
    // one, because new rows have no highlight.
    MarkActiveSteps(manager.TutorialProgressMap());
}

void TutorialsDebugMenu::CreateGUI(const TutorialsManager::Assets& tutorials) {
    // Kept to tell later whether the assets have changed.
    _assets = tutorials;
    _tutorials.clear();
    Clear();
    for (const auto& [id, asset] : tutorials) {
        Tutorial tutorial{id, &AddPanel(id.FullAssetID), {}};
        for (int stageIndex = 0; stageIndex < asset->stages_size(); ++stageIndex) {
            const auto& data = asset->stages(stageIndex);
            // If several stages have the same name, only the last one is listed.
            std::erase_if(tutorial.Stages,
                          [&](const Stage& stage) { return stage.ID == data.i_d(); });
            // AddPanel replaces a panel of the same name, so the earlier stage's record had to go:
            // its pointers led into the replaced panel. `stageIndex` still counts in the asset.
            // With two stages "a", the listed one has index 1.
            Stage stage{data.i_d(), &tutorial.Panel->AddPanel(data.i_d()), {}};
            for (int stepIndex = 0; stepIndex < data.steps_size(); ++stepIndex) {
                const std::string& name = data.steps(stepIndex).i_d();
                // The callback copies the ID and both indices, since the loop's variables are gone
                // when it runs. Without a director, a press does nothing.
                auto& button = stage.Panel->AddButton(name, [id = id, stageIndex, stepIndex] {
                    if (auto* const director = game::GameTutorialsManager::Instance()) {
                        director->DebugSetTutorialProgressToStep(id, stageIndex, stepIndex);
                    }
                });
                // The row carries the highlight and is what the filter hides. Adding the button to
                // it takes the button out of the stage's panel, where AddButton had put it.
                const auto row = std::make_shared<toolkit::Element>();
                row->AddClass("debug-step");
                row->Add(button.shared_from_this());
                stage.Panel->Container().Add(row);
                stage.Steps.push_back({name, row.get()});
            }
            tutorial.Stages.push_back(std::move(stage));
        }
        _tutorials.push_back(std::move(tutorial));
    }
    // New elements are visible regardless of the filter, so it must be applied again.
    FilterTutorials();
}

void TutorialsDebugMenu::MarkActiveSteps(const TutorialsManager::Progresses& progresses) {
    for (const Tutorial& tutorial : _tutorials) {
        const auto found = progresses.find(tutorial.ID.TutorialID);
        // A tutorial that was never started or is no longer in progress yields null, which clears
        // its highlights below.
        const auto* const now = found != progresses.end() && found->second->IsInProgress()
                                    ? found->second.get()
                                    : nullptr;
        const auto* const activeStage = now ? now->CurrentStageData() : nullptr;
        const auto* const activeStep = now ? now->CurrentStepData() : nullptr;
        for (const Stage& stage : tutorial.Stages) {
            for (const Step& step : stage.Steps) {
                // Sets or removes the class on each row, so the previous step loses its highlight
                // in the same pass. Steps are compared by name together with their stage's name,
                // as different stages may use the same step names.
                step.Row->EnableClass("debug-step--active", activeStage && activeStep &&
                                                                activeStage->i_d() == stage.ID &&
                                                                activeStep->i_d() == step.ID);
            }
        }
    }
}

void TutorialsDebugMenu::SetSearchFilter(std::string text) {
    _searchFilter = std::move(text);
    FilterTutorials();
}

// A match passes down and up: a matching tutorial or stage shows everything in it, and a visible
// step shows its parents. With "pair", a tutorial "roster/aska" doesn't match, but its step "pair"
// does, so the step, its stage and the tutorial appear while sibling steps are hidden.
void TutorialsDebugMenu::FilterTutorials() {
    const auto matches = [this](const std::string& name) {
        // Case-sensitive. An empty filter is found in every name and so shows the whole list.
        return name.find(_searchFilter) != std::string::npos;
    };
    for (const Tutorial& tutorial : _tutorials) {
        const bool isWhole = matches(tutorial.ID.FullAssetID);
        bool isTutorialShown = isWhole;
        for (const Stage& stage : tutorial.Stages) {
            const bool isWholeStage = isWhole || matches(stage.ID);
            bool isStageShown = isWholeStage;
            for (const Step& step : stage.Steps) {
                const bool isShown = isWholeStage || matches(step.ID);
                ui::SetVisible(step.Row, isShown);
                isStageShown |= isShown;
            }
            ui::SetVisible(stage.Panel, isStageShown);
            isTutorialShown |= isStageShown;
            // Opened on each filtering, so that matches inside closed panels can be seen.
            stage.Panel->Open();
        }
        ui::SetVisible(tutorial.Panel, isTutorialShown);
        tutorial.Panel->Open();
    }
}

}  // namespace devtools
