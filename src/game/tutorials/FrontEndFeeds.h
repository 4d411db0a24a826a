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

/// Tells the scripts of the menus what the player sees and does there, for as long as it lives: by
/// variables of the world and by messages. What they name are texts of the simulation's content;
/// one that is missing there is logged and told as none.
class FrontEndFeeds {
public:
    explicit FrontEndFeeds(FrontEndScriptingManager& scripting);

    /// The last message of a screen, for scripts that begin later.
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
    /// That of the mission map which was shown last.
    const base::BehaviorSubject<std::string> _mapCategory{"prg"};
    std::map<std::string, base::Subscription> _missions;
    std::set<std::string> _completedObjectives;
    base::DisposableCollection _subs;
};

}  // namespace game
