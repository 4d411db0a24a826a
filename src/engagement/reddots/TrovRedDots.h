#pragma once

#include <set>
#include <string>
#include <vector>

#include "economy/objectives/ObjectivesManager.h"
#include "engagement/reddots/RedDotManager.h"

namespace engagement {

/// The keys of the game's dots. A key combines the dots of the keys below it.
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
/// Heroes that the player hasn't looked at yet. Screens acknowledge their ids.
inline constexpr const char* RosterCharactersNew = "roster.characters.new";
inline constexpr const char* Social = "social";
inline constexpr const char* SocialFriends = "social.friends";
inline constexpr const char* SocialFriendRequests = "social.friends.requests";

/// Objectives that can be claimed, in the categories with a tag or in a single category. Throw if
/// the text can't be part of a key.
RedDotKey ObjectivesTag(const std::string& tag);
RedDotKey ObjectivesCategory(const std::string& categoryID);

}  // namespace RedDotKeys

namespace TrovRedDotSetup {

/// Registers the game's dots. Call it once for each root. All dots are hidden until the player has
/// the entitlement; if its id is empty, they are always visible.
void RegisterAll(RedDotManager& redDots, platform::Root& root,
                 const std::string& visibilityEntitlementID);

}  // namespace TrovRedDotSetup

namespace ObjectivesRedDots {

struct ObjectiveCategoryDot {
    std::string CategoryID;
    RedDotState State;

    bool operator==(const ObjectiveCategoryDot&) const = default;
};

/// Emits a dot for each category, in the order in which the screens show them.
base::Observable<std::vector<ObjectiveCategoryDot>> ObserveCategoryDots(
    RedDotManager& redDots, const economy::objectives::ObjectivesManager& objectives);

/// Ignores the case of the tag.
std::set<std::string> CategoryIDsWithTag(
    const economy::objectives::ObjectivesManager::CategoryList& categories, const std::string& tag);
/// Returns the part before the first "/".
std::string CategoryOf(const std::string& objectiveID);

}  // namespace ObjectivesRedDots

}  // namespace engagement
