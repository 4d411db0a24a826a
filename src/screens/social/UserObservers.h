#pragma once

#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "base/DisposableCollection.h"
#include "screens/social/SocialPlayerListItemData.h"

namespace ui {

/// Keeps rows in step with their players: who they are, what they do, and how they stand to the
/// local one, by the social lists and the invites. Each list on a screen has its own. Main thread.
class UserObserversManager {
public:
    /// Called after each change of what there is to know of a player.
    using Changed = std::function<void()>;

    UserObserversManager();
    ~UserObserversManager();

    /// Somebody in one of the lists, until the next `Clear`.
    PlayerRow Observe(const social::MemberPtr& member, Changed changed = {});
    /// Somebody who was found elsewhere; once he is in a list, that tells the rest.
    PlayerRow Observe(const pursuits::TrovPlayerProfile& player);
    void Clear();
    /// Who is in which list, and who is observed: a text of several lines, for who looks for a
    /// fault.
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

    std::vector<Members> _lists;  ///< each tracked one, by what identifies its members
    modes::Invites _invites;
    std::vector<std::unique_ptr<UserObserver>> _observers;
    base::DisposableCollection _subs;
};

}  // namespace ui
