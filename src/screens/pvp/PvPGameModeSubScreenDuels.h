#pragma once

#include <optional>

#include "screens/social/UserObservers.h"
#include "toolkit/core/Scheduler.h"
#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"
#include "ui/foundation/items/ItemView.h"

namespace ui {

class PvPGameModeSubScreenDuelsData : public VisualElementData {
public:
    /// Called with the friend whom the player selects, and with null when that friend is no longer
    /// online.
    std::function<void(const PlayerRow& player)> OnSelectPlayer;
};

/// Lists the friends who are online, so that the player can challenge one of them. The document
/// contains a `FetchedContent` with an `ItemListView`, and two buttons that lead to the friends
/// screen: "pvp-game-mode-sub-screen-duels__add-friends" and
/// "pvp-game-mode-sub-screen-duels__view-friends".
class PvPGameModeSubScreenDuels
    : public VisualElementWithSubscriptionsOf<PvPGameModeSubScreenDuelsData> {
protected:
    void Bind() override;
    void Dispose() override;

private:
    void HandleFriendsListDataChange(const social::MemberList& friends);
    void ShowOnlineFriends();
    void Select(const PlayerRow& player);

    std::optional<UserObserversManager> _observers;
    PlayerRows _friends;
    PlayerRow _selected;
    toolkit::ItemPtr _rebuild;
};

}  // namespace ui
