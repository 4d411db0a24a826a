#pragma once

#include <memory>
#include <vector>

#include "social/lists/ISocialServerList.h"

namespace social {

/// Several lists as one, in their order. Who is in two of them is there twice.
class SocialUnifiedList : public ISocialServerList {
public:
    using Lists = std::vector<std::shared_ptr<const ISocialServerList>>;

    /// Fails without a list.
    SocialUnifiedList(social::ListType type, Lists lists);

    social::ListType ListType() const override { return _type; }
    MemberList Members() const override;
    base::Observable<MemberList> MembersObservable() const override;
    base::Observable<MemberPtr> MemberAddedObservable() const override;
    base::Observable<MemberPtr> MemberRemovedObservable() const override;
    // These two are the first list's.
    int32_t MaxSize() const override { return _lists.front()->MaxSize(); }
    bool Locked() const override { return _lists.front()->Locked(); }

private:
    const social::ListType _type;
    const Lists _lists;
};

namespace SocialListsUtil {

/// What to call somebody: by the name in his profile, else as he is called outside the game.
base::Observable<MemberDisplayName> ResolveDisplayName(
    const base::Observable<ProfilePtr>& profile, const base::Observable<std::string>& externalName);

}  // namespace SocialListsUtil

}  // namespace social
