#pragma once

#include <map>
#include <memory>
#include <set>
#include <string>

#include "base/DisposableCollection.h"
#include "modes/fighting/FightEnd.h"
#include "simulation/scripts/commands/ScriptCommands.h"
#include "ui/core/messages/FightMessages.h"
#include "ui/foundation/screens/ScreenStateInfo.h"

namespace platform {
class Root;
}

namespace game {

class FrontEndScriptingManager;

/// Informs the scripts of the menus about what the player sees and does, by means of global
/// variables and messages. Texts in them must exist in the simulation's content; otherwise they are
/// logged and sent as null.
class FrontEndFeeds {
public:
    explicit FrontEndFeeds(FrontEndScriptingManager& scripting);

    /// Returns the latest message about the current screen, for scripts that start later.
    std::shared_ptr<simulation::Command> PresentScreen() const;

private:
    using Text = simulation::AssetRef<simulation::SimString>;
    using Arguments = std::vector<simulation::GameMessageArgument>;

    Text Find(const std::string& folder, const std::string& name) const;
    Text ScreenText(const std::string& id) const;
    Arguments ScreenArguments() const;

    void OnScreenStateChanged(const ui::ScreenStateInfo& info);
    void OnFteEvent(const ui::TrovFteEventMessage& message);
    void OnFightEnd(const modes::FightEnd& end);
    void OnMissionNodeResolved(const modes::FightEnd& end);
    void FollowMissions(platform::Root& root);
    void FollowObjectives(platform::Root& root);
    void FollowRankUps(platform::Root& root);
    void FollowHealth(platform::Root& root);

    FrontEndScriptingManager& _scripting;
    Text _screen;
    ui::ScreenStates _screenState = ui::ScreenStates::Idle;
    /// Category of the mission map that was shown last.
    const base::BehaviorSubject<std::string> _mapCategory{"prg"};
    std::map<std::string, base::Subscription> _missions;
    std::set<std::string> _completedObjectives;
    base::DisposableCollection _subs;
};

}  // namespace game
