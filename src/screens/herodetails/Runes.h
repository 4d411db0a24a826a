#pragma once

#include "heroes/gears/GearsUtils.h"
#include "heroes/roster/ICharacter.h"

namespace toolkit {
class Element;
}

/// Helpers for the screens about runes.
namespace ui {

/// One of a hero's four sockets for runes, which are named after the classes of heroes.
struct RuneSocket {
    const char* Id;
    const char* Tag;   ///< tag of the runes that fit
    const char* Part;  ///< name of the `GearSocketSlot` instance that shows it
};
inline constexpr RuneSocket RuneSockets[] = {
    {heroes::GearConstants::SocketIdMight, heroes::GearConstants::SocketTagMight, "might"},
    {heroes::GearConstants::SocketIdResilience, heroes::GearConstants::SocketTagResilience,
     "resilience"},
    {heroes::GearConstants::SocketIdAgility, heroes::GearConstants::SocketTagAgility, "agile"},
    {heroes::GearConstants::SocketIdTactics, heroes::GearConstants::SocketTagTactics, "tactics"}};

/// Returns null if the socket is empty.
heroes::GearPtr RuneIn(const std::string& socket, const heroes::CharacterValues& hero);
/// Returns the runes that the hero has equipped, in the order of the sockets.
std::vector<heroes::GearPtr> RunesOf(const heroes::CharacterValues& hero);

/// Calls `gone` once the player no longer owns the rune.
base::Subscription OnceGone(const heroes::GearPtr& rune, std::function<void()> gone);

/// Lists what the rune gives besides its main stat, and the levels that add more. Levels up to
/// `newLevel` are shown as unlocked.
void ShowSubStats(toolkit::Element& list, const heroes::GearWithState& rune, int newLevel = 0);

}  // namespace ui
