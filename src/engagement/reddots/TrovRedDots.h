#pragma once

#include <set>
#include <string>
#include <vector>

#include "economy/objectives/ObjectivesManager.h"
#include "engagement/reddots/RedDotManager.h"

namespace engagement {

/// The dots of the game. Those above others sum them up.
namespace RedDotKeys {

inline constexpr const char* Inbox = "inbox";
inline constexpr const char* InboxBulletinsClaim = "inbox.bulletins.claim";
inline constexpr const char* InboxBulletinsUnread = "inbox.bulletins.unread";
inline constexpr const char* Objectives = "pursuits.objectives";
inline constexpr const char* ObjectivesClaim = "pursuits.objectives.claim";
inline constexpr const char* ObjectivesCategoryPattern = "pursuits.objectives.category.*";
inline constexpr const char* ObjectivesTagPattern = "pursuits.objectives.tag.*";
inline constexpr const char* Roster = "roster";
inline constexpr const char* RosterCharacters = "roster.characters";
/// Heroes that the player hasn't looked at; screens acknowledge their ids.
inline constexpr const char* RosterCharactersNew = "roster.characters.new";
inline constexpr const char* Social = "social";
inline constexpr const char* SocialFriends = "social.friends";
inline constexpr const char* SocialFriendRequests = "social.friends.requests";

/// Objectives to claim, of the categories with a tag or of one category. Throw for what can't be a
/// part of a key.
RedDotKey ObjectivesTag(const std::string& tag);
RedDotKey ObjectivesCategory(const std::string& categoryID);

}  // namespace RedDotKeys

namespace TrovRedDotSetup {

/// Registers the game's dots, once for each root. All hide until the player has the entitlement; an
/// empty one binds nothing.
void RegisterAll(RedDotManager& redDots, platform::Root& root,
                 const std::string& visibilityEntitlementID);

}  // namespace TrovRedDotSetup

namespace ObjectivesRedDots {

struct ObjectiveCategoryDot {
    std::string CategoryID;
    RedDotState State;

    bool operator==(const ObjectiveCategoryDot&) const = default;
};

/// A dot for each category, as the screens order them.
base::Observable<std::vector<ObjectiveCategoryDot>> ObserveCategoryDots(
    RedDotManager& redDots, const economy::objectives::ObjectivesManager& objectives);

/// Case doesn't matter.
std::set<std::string> CategoryIDsWithTag(
    const economy::objectives::ObjectivesManager::CategoryList& categories, const std::string& tag);
/// The part before the first "/".
std::string CategoryOf(const std::string& objectiveID);

}  // namespace ObjectivesRedDots

}  // namespace engagement
