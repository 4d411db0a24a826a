/*
 * Keeps a map from mission ID to the parsed fight variables of that mission, and describes damage
 * entries for display. A change of a mission goes through OnMission, which replaces or erases its
 * map entry and then signals _missionVarsChanges; the observable turns that signal into a copy of
 * the whole map. TryGetPresentationEntry doesn't touch this state and works from the entry and the
 * quantity alone.
 */
#include <cmath>

#include "base/Operators.h"
#include "economy/brokerage/BrokeragePresentationManager.h"
#include "missions/state/MissionManager.h"
#include "modes/fighting/FightingManager.h"
#include "modes/fighting/FightingMissionVars.h"
#include "platform/core/Root.h"

/// Data that missions have for their fights, apart from the teams: variables, and damage as a
/// reward or a cost.
namespace modes {

namespace {

constexpr const char* DefaultMissionDamageIcon = "icon_mission_damage";

}  // namespace

void FightingManager::FollowMissionVars() {
    // A new list of missions replaces the merged stream built from the previous list, so a mission
    // that is in both isn't followed twice.
    _subs.Add(Missions()
                  .MissionsAsObservable()
                  .SelectSwitch([](const missions::MissionManager::MissionList& all) {
                      std::vector<base::Observable<missions::MissionPtr>> changes;
                      for (const auto& mission : all) changes.push_back(mission->Changed());
                      return base::Merge(changes);
                  })
                  .Subscribe([this](const missions::MissionPtr& mission) { OnMission(mission); }));
}

void FightingManager::OnMission(const missions::MissionPtr& mission) {
    const bool hasFights = DataOf(mission) != nullptr;
    if (!hasFights) {
        // Erasing nothing means that the mission had no variables before either, so subscribers
        // aren't signalled.
        if (_missionVars.erase(mission->ID()) == 0) return;
    } else {
        try {
            // Parsing into a local first means that a throw comes before operator[] could add an
            // empty entry for a new mission.
            auto vars = std::make_shared<const FightingMissionVars>(mission->MissionVars());
            _missionVars[mission->ID()] = std::move(vars);
        } catch (const base::FormatError& error) {  // keep the last valid variables
            Logger().Logf(platform::LogLevel::Warn,
                          "FightingManager: invalid variables in the mission {0}: {1}",
                          mission->ID(), error.what());
            return;
        }
    }
    _missionVarsChanges.OnNext({});
}

/// The map is only copied while somebody is subscribed.
base::Observable<FightingManager::MissionVars>
FightingManager::FightingMissionIDsToVarsAsObservable() const {
    // The signal carries no data; the map is read when it fires. The captured shared pointer keeps
    // the manager alive as long as this lambda exists.
    return _missionVarsChanges.Select(
        [self = std::static_pointer_cast<const FightingManager>(shared_from_this())](base::Unit) {
            return self->_missionVars;
        });
}

base::Task<std::optional<economy::PresentationEntries>> FightingManager::TryGetPresentationEntry(
    economy::BrokerageEntryPtr entry, double quantity) {
    const auto show = [&](double amount, const char* title, const char* description,
                          std::string amountText) {
        return economy::PresentationEntries{std::make_shared<economy::StandardPresentationEntry>(
            entry, DefaultMissionDamageIcon, amount, title, description, nullptr, nullptr,
            std::move(amountText))};
    };
    // The quantity is a share here: 0.125 becomes 12.5 and is shown as 12, while 0.375 becomes
    // 37.5 and is shown as 38.
    if (entry->Type() == "fmdp") {
        const double percent = std::nearbyint(quantity * 100);  // rounds half to even
        co_return show(percent, "ID_COMMON_MISSIONS_ITEMS_DAMAGE_PERCENTAGE_TITLE",
                       "ID_COMMON_MISSIONS_ITEMS_DAMAGE_PERCENTAGE_DESCRIPTION",
                       base::CompositeFormat("{0}%", economy::WholeQuantity(percent)));
    }
    // The quantity is already an absolute amount, so it is passed on without scaling and with an
    // empty amount text.
    if (entry->Type() == "fmda") {
        co_return show(quantity, "ID_COMMON_MISSIONS_ITEMS_DAMAGE_ABSOLUTE_TITLE",
                       "ID_COMMON_MISSIONS_ITEMS_DAMAGE_ABSOLUTE_DESCRIPTION", "");
    }
    co_return std::nullopt;
}

}  // namespace modes
