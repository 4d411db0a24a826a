#pragma once

#include "heroes/gears/GearsUtils.h"
#include "heroes/roster/ICharacter.h"

namespace toolkit {
class Element;
}

/// What the screens about runes share.
namespace ui {

/// One of a hero's four sockets for runes, which are named after the classes of heroes.
struct RuneSocket {
    const char* Id;
    const char* Tag;   ///< of the runes that fit
    const char* Part;  ///< the instance of a `GearSocketSlot` that shows it
};
inline constexpr RuneSocket RuneSockets[] = {
    {heroes::GearConstants::SocketIdMight, heroes::GearConstants::SocketTagMight, "might"},
    {heroes::GearConstants::SocketIdResilience, heroes::GearConstants::SocketTagResilience,
     "resilience"},
    {heroes::GearConstants::SocketIdAgility, heroes::GearConstants::SocketTagAgility, "agile"},
    {heroes::GearConstants::SocketIdTactics, heroes::GearConstants::SocketTagTactics, "tactics"}};

/// Null where the socket is empty.
heroes::GearPtr RuneIn(const std::string& socket, const heroes::CharacterValues& hero);
/// Those that the hero wears, in the order of their sockets.
std::vector<heroes::GearPtr> RunesOf(const heroes::CharacterValues& hero);

/// Calls `gone` once the player doesn't have the rune any more.
base::Subscription OnceGone(const heroes::GearPtr& rune, std::function<void()> gone);

/// What the rune gives beside its main stat, and the levels that bring more. Those up to `newLevel`
/// are shown as unlocked.
void ShowSubStats(toolkit::Element& list, const heroes::GearWithState& rune, int newLevel = 0);

}  // namespace ui
