#pragma once

#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "base/DisposableCollection.h"
#include "screens/social/SocialPlayerListItemData.h"

namespace ui {

/// Keeps rows up to date with their players: profile, presence and relations to the local player,
/// which follow from the social lists and the invites. Each list on a screen has its own manager.
/// Main thread only.
class UserObserversManager {
public:
    /// Called after each change to a player's data.
    using Changed = std::function<void()>;

    UserObserversManager();
    ~UserObserversManager();

    /// Returns a row for a member of a social list. It is kept up to date until the next `Clear`.
    PlayerRow Observe(const social::MemberPtr& member, Changed changed = {});
    /// Returns a row for a player who was found elsewhere. If the player appears in a list, the row
    /// follows that, too.
    PlayerRow Observe(const pursuits::TrovPlayerProfile& player);
    void Clear();
    /// Returns the members of all tracked lists and the observed players as multi-line text, for
    /// debugging.
    std::string Describe() const;

private:
    struct UserObserver;
    using Members = std::unordered_map<std::string, social::MemberPtr>;

    void TrackLists();
    UserObserver& Add(const PlayerRow& row, std::string key);
    void Follow(UserObserver& observer, const social::MemberPtr& member);
    PlayerRelations RelationsOf(const std::string& key) const;
    social::MemberPtr Find(const std::string& key) const;
    void Update(UserObserver& observer);
    void UpdateAll();

    std::vector<Members> _lists;  ///< the members of each tracked list, by key
    modes::Invites _invites;
    std::vector<std::unique_ptr<UserObserver>> _observers;
    base::DisposableCollection _subs;
};

}  // namespace ui
