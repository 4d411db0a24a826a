/*
 * Loads the debug configuration and sets up the developers' tools around a running game. OpenTools
 * creates each container before the parts that go into it: the debug menu before its submenus, the
 * debug layer before its panels. The key bindings look up their tools by instance when a key is
 * pressed, not when it is bound.
 */
#include "devtools/Developer.h"

#include "base/Exception.h"
#include "base/Operators.h"
#include "devtools/combatlog/CombatLogPanel.h"
#include "devtools/debuglayer/ControlsPanel.h"
#include "devtools/debuglayer/DebugLayer.h"
#include "devtools/debuglayer/DebugScripts.h"
#include "devtools/debuglayer/FightPanels.h"
#include "devtools/debuglayer/FighterLabels.h"
#include "devtools/debuglayer/StatusPanels.h"
#include "devtools/debuglayer/TeamPanels.h"
#include "devtools/debuglayer/TrainingModeLayer.h"
#include "devtools/debugmenu/DebugMenuRoot.h"
#include "devtools/debugmenu/EntityConnectorDebugMenu.h"
#include "devtools/debugmenu/ExampleDebugMenu.h"
#include "devtools/debugmenu/FightDebugMenu.h"
#include "devtools/debugmenu/TutorialsDebugMenu.h"
#include "devtools/launcher/LauncherStates.h"
#include "devtools/memory/MemoryLeakScreens.h"
#include "engine/core/CreateKept.h"
#include "game/config/GameConfig.h"
#include "game/services/InputService.h"
#include "game/startup/GameInitialization.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/store/RootSelectors.h"
#include "ui/foundation/UserInterface.h"

namespace devtools {

std::shared_ptr<game::GameConfig> LoadDeveloperConfig() {
    const std::string path = game::GameConfigPaths::ConfigFilePathDebug;
    std::shared_ptr<game::GameConfig> config;
    try {
        config = game::GameConfigLoader::LoadGameConfigWithOverride(path);
    } catch (const base::FormatError& error) {
        // Adds the path to the message. The error may also come from an override, hence the vague
        // wording.
        throw base::FormatError(path + " or an override of it: " + error.what());
    }
    // A null result is treated as a missing file, while a damaged one arrives as the exception
    // above.
    if (!config) {
        throw base::InvalidOperationError(
            "This build doesn't include the developer tools. Missing file: " + path);
    }
    // Applied only once loading has succeeded, so a failed start leaves the debug settings
    // untouched.
    game::GameInitialization::ApplyDebugConfig(config->Debug);
    return config;
}

namespace {

/// The developers' keys: the names of their actions in the action map "GlobalDebug", and what they
/// do.
constexpr std::pair<const char*, void (*)()> Keys[] = {
    {"ToggleDebugMenu", [] { DebugMenuRoot::Instance()->ToggleDebugMenu(); }},
    {"ToggleDebugLayer", [] { DebugLayer::Instance()->ToggleDebugLayer(); }},
    {"ToggleCombatLog", [] { CombatLogPanel::Instance()->ToggleShow(); }},
    {"Godmode", &DebugScriptUtils::ToggleGodmode},
    {"ToggleDebugMode", &ToggleDebugMode},
    {"ToggleTimescale", &ToggleDebugTimeScale},
};

class DeveloperKeys final : public engine::SceneBehaviourWithSubscriptions {
public:
    void OnCreate() override {
        const auto* const map = game::GameInitialization::Services()
                                    .GetService<game::InputService>()
                                    .EnableInputActionMap("GlobalDebug");
        // Without the action map no key is bound, but the tools themselves still exist.
        if (!map) return;
        for (const auto& [action, run] : Keys) {
            // Each name in Keys must be an action of this map, since the result of Find is used
            // directly. The lambda copies the function pointer, so it depends neither on the loop
            // variable nor on this object.
            Subs.Add(map->Find(action)->Performed().Subscribe([run = run](auto) { run(); }));
        }
    }
};

void OpenDebugMenu() {
    DebugMenuRoot& menu = DebugMenuRoot::Create();
    TutorialsDebugMenu::AddToDebugMenu(menu);
    AddEntityConnectorDebugMenu<ui::RootState, heroes::ICharacter>(
        menu, "Heroes", ui::GameUIManager::Instance().Store, ui::RootSelectors::CharactersConnector,
        [](const heroes::ICharacter& hero) {
            // Labels a hero with its template ID and level: ID "Knight" at level 5 gives "Knight
            // 5".
            return hero.TemplateID() + " " + std::to_string(hero.Level());
        });
    AddFightMenu(menu);
    AddExampleMenu(menu);
}

}  // namespace

void OpenTools() {
    RegisterMemoryElements(ui::UserInterface::Current().Documents().Registry());
    AddLauncherStates();
    OpenDebugMenu();
    TrainingModeLayer::Create();
    DebugLayer& layer = DebugLayer::Create();
    AddStatusPanels(layer);
    AddFightPanels(layer);
    AddTeamPanels(layer);
    // Kept ahead of AddControlsPanel, so the options already exist when that panel is built.
    GameplayDebugOptions::Create();
    AddControlsPanel(layer);
    CombatLogPanel::Create();
    engine::CreateKept<FighterLabels>("FighterLabels");
    // Comes last, so that the debug menu, the debug layer and the combat log exist before a key
    // can reach them. Their actions use Instance() without checking for null.
    engine::CreateKept<DeveloperKeys>("DeveloperKeys");
}

}  // namespace devtools
