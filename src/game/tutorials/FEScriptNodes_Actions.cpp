/*
 * Carries out the one-shot front-end actions of scripts. ExecuteFEAction looks up the node's class
 * in a table of rows, and the row's function casts the node to that class and passes the request
 * on to the UI store, the screen manager or one of the tutorial and scripting managers. Nothing is
 * kept here between calls except the table itself, and a node whose class has no row is ignored.
 */
#include <algorithm>

#include "game/tutorials/FEScriptNodes.h"
#include "game/tutorials/FrontEndScriptingManager.h"
#include "game/tutorials/GameTutorialsManager.h"
#include "simulation/core/Frame.h"
#include "simulation/scripts/frontend/FrontEndNodes.h"
#include "simulation/scripts/frontend/TutorialService.h"
#include "simulation/session/Session.h"
#include "ui/core/messages/MissionMessages.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/foundation/screens/ScreenManager.h"

namespace game {
namespace {

using namespace simulation;

using Act = std::function<void(const TrovNode&, const ScriptInstance&)>;
using Row = std::pair<const base::TypeInfo*, Act>;

// Pairs the type info of T with a function that accepts a plain TrovNode. The static cast is valid
// only because ExecuteFEAction matches the node's class with that same type info first, so a row
// must not be called in another way. As act is a plain function pointer, the lambdas in the table
// can't capture anything.
template <class T>
Row Does(void (*act)(const T&, const ScriptInstance&)) {
    return {base::TypeOf<T>, [act](const TrovNode& node, const ScriptInstance& script) {
                act(static_cast<const T&>(node), script);
            }};
}

// The choices that concern single elements use the names; HideAll and ShowAll ignore them. A value
// outside the switch dispatches nothing and leaves the HUD as it is.
void SetHudVisible(const SetHudVisibilityActionNode& node, const ScriptInstance&) {
    auto& store = ui::GameUIManager::Instance().Store;
    const auto& names = node.VisibilityData.ElementNames;
    switch (node.VisibilityData.VisibilitySelection) {
        case VisibilityOptions::HideElements:
            return store.Dispatch(ui::SetHudElementVisibility(false, names));
        case VisibilityOptions::ShowElements:
            return store.Dispatch(ui::SetHudElementVisibility(true, names));
        case VisibilityOptions::HideAllExcept:
            return store.Dispatch(ui::SetHudInvisibleExcept(names));
        case VisibilityOptions::HideAll:
            return store.Dispatch(ui::SetHudVisibility(false));
        case VisibilityOptions::ShowAll:
            return store.Dispatch(ui::SetHudVisibility(true));
    }
}

// Folds the choices into one optional list of exceptions. An empty list and nullopt are opposites:
// the empty list spares nothing, so everything is disabled, while nullopt lifts the restriction.
void SetHomeDisabled(const SetDisabledHomeElementsNode& node, const ScriptInstance& script) {
    using Names = std::vector<std::string>;
    auto& scripting = *FrontEndScriptingManager::Instance();
    switch (node.Options.EnabledType) {
        case EnableOptions::DisableAllExcept:
            return scripting.SetHomeExceptions(script, node.Options.ElementNames);
        case EnableOptions::DisableAll:
            return scripting.SetHomeExceptions(script, Names());
        case EnableOptions::EnableAll:
            return scripting.SetHomeExceptions(script, std::nullopt);
    }
}

const std::vector<Row>& ActionNodes() {
    static const std::vector<Row> rows = {
        Does<ProgressTutorialActionNode>([](const auto&, const ScriptInstance& script) {
            if (auto* const tutorials = GameTutorialsManager::Instance()) {
                tutorials->ProgressTutorial(script);
            }
        }),
        Does<SendTutorialActionNode>([](const auto& node, const ScriptInstance& script) {
            // A script without a tutorial id still sends its action, with an empty string in place
            // of the id.
            const auto id = TutorialScriptVariables::TryGetTutorialID(
                *script.Session->PredictedFrame(), script.Entity);
            if (auto* const tutorials = GameTutorialsManager::Instance()) {
                tutorials->SendTutorialAction(script, id.value_or(""), node.ActionID);
            }
        }),
        Does<AutoFillHeroesActionNode>([](const auto&, const ScriptInstance&) {
            ui::ScreenManager::SendScreenMessage(std::make_shared<ui::TrovAutoFillScreenMessage>());
        }),
        Does<OpenVolumeActionNode>([](const auto& node, const ScriptInstance&) {
            ui::ScreenManager::SendScreenMessage(
                std::make_shared<ui::TrovOpenVolumeScreenMessage>(node.VolumeID));
        }),
        Does<SetDisabledHomeElementsNode>(SetHomeDisabled),
        Does<SetHudVisibilityActionNode>(SetHudVisible),
    };
    return rows;
}

}  // namespace

void ExecuteFEAction(const TrovNode& node, const ScriptInstance& script) {
    const auto& rows = ActionNodes();
    // Compares the addresses of type infos, so a class derived from one in the table needs a row
    // of its own.
    const auto row = std::ranges::find(rows, &node.Class(), &Row::first);
    if (row != rows.end()) row->second(node, script);
}

}  // namespace game
