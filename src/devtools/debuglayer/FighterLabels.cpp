/*
 * Hangs a copy of the label template under each fighter of both teams, once per fight, as soon as
 * the fight is ready and either display setting is on. Switching the settings off later doesn't
 * remove labels.
 */
#include "devtools/debuglayer/FighterLabels.h"

#include "engine/assets/AddressableManager.h"
#include "engine/assets/ReadAsset.h"
#include "engine/core/Template.h"
#include "fight/visuals/GameBehaviour.h"
#include "fight/visuals/VisualTeam.h"
#include "ui/core/store/GameUIManager.h"

namespace devtools {

void FighterLabels::LateUpdate() {
    auto* const fight = fight::GameBehaviour::Instance();
    const auto& state = ui::GameUIManager::Instance().Store.State();
    const bool areWanted = state->InWorldUIVisibility || state->InWorldDebugView;
    if (!areWanted || !fight || !fight->IsReady() || _labelled.Get() == fight) return;
    // Set before loading, so a template that fails to load isn't tried again on each frame of this
    // fight.
    _labelled = fight;
    // The handle is kept, so later fights reuse the loaded template.
    if (!_template.Handle()) {
        _template = engine::AddressableManager::Instance().LoadManagedAssetAsync<engine::NodeAsset>(
            "devtools/EntityInWorld");
        _template.Handle().Wait();  // returns at once, since the asset ships with the program
    }
    const engine::NodeAsset* const label = _template.Handle().Result();
    if (!label) return;
    for (const auto* const team : {fight->GetLeftTeam(), fight->GetRightTeam()}) {
        for (auto* const fighter : team->Entities()) {
            engine::Instantiate(label->Tree(), &fighter->SceneNode());
        }
    }
}

}  // namespace devtools
