#pragma once

#include <memory>
#include <vector>

#include "social/lists/ISocialServerList.h"

namespace social {

/// Combines several lists, one after the other. Members of more than one list appear repeatedly.
class SocialUnifiedList : public ISocialServerList {
public:
    using Lists = std::vector<std::shared_ptr<const ISocialServerList>>;

    /// Throws if `lists` is empty.
    SocialUnifiedList(social::ListType type, Lists lists);

    social::ListType ListType() const override { return _type; }
    MemberList Members() const override;
    base::Observable<MemberList> MembersObservable() const override;
    base::Observable<MemberPtr> MemberAddedObservable() const override;
    base::Observable<MemberPtr> MemberRemovedObservable() const override;
    // These two come from the first list.
    int32_t MaxSize() const override { return _lists.front()->MaxSize(); }
    bool Locked() const override { return _lists.front()->Locked(); }

private:
    const social::ListType _type;
    const Lists _lists;
};

namespace SocialListsUtil {

/// Emits the name to show for a person: the one in the profile or, if that is missing, the name
/// outside the game.
base::Observable<MemberDisplayName> ResolveDisplayName(
    const base::Observable<ProfilePtr>& profile, const base::Observable<std::string>& externalName);

}  // namespace SocialListsUtil

}  // namespace social
