/*
 * Presents several lists as one without keeping any members itself: each call reads the sub lists
 * or combines their streams, in the order given to the constructor. The helper at the end picks a
 * person's display name from two streams.
 */
#include "social/lists/SocialUnifiedList.h"

#include "base/Exception.h"
#include "base/Operators.h"
#include "zek/assets/profile/common/playerprofile.pb.h"

namespace social {
namespace {

MemberList Unify(const std::vector<MemberList>& lists) {
    MemberList all;
    for (const MemberList& list : lists) all.insert(all.end(), list.begin(), list.end());
    return all;
}

// Calls the same stream getter on each list, so that the results can be combined or merged.
template <class T>
std::vector<base::Observable<T>> Each(const SocialUnifiedList::Lists& lists,
                                      base::Observable<T> (ISocialServerList::*stream)() const) {
    std::vector<base::Observable<T>> streams;
    for (const auto& list : lists) streams.push_back((*list.*stream)());
    return streams;
}

}  // namespace

SocialUnifiedList::SocialUnifiedList(social::ListType type, Lists lists)
    : _type(type), _lists(std::move(lists)) {
    // MaxSize and Locked read the first list without checking that there is one.
    if (_lists.empty()) {
        throw base::ArgumentError("SocialUnifiedList requires at least one sub list");
    }
}

MemberList SocialUnifiedList::Members() const {
    std::vector<MemberList> lists;
    for (const auto& list : _lists) lists.push_back(list->Members());
    return Unify(lists);
}

base::Observable<MemberList> SocialUnifiedList::MembersObservable() const {
    // Emits once every sub list has emitted, and then joins the latest members of all of them
    // whenever one changes.
    return base::CombineLatest(Each(_lists, &ISocialServerList::MembersObservable)).Select(Unify);
}

base::Observable<MemberPtr> SocialUnifiedList::MemberAddedObservable() const {
    return base::Merge(Each(_lists, &ISocialServerList::MemberAddedObservable));
}

base::Observable<MemberPtr> SocialUnifiedList::MemberRemovedObservable() const {
    // A member of two lists that leaves one of them is published here, though Members still
    // contains it.
    return base::Merge(Each(_lists, &ISocialServerList::MemberRemovedObservable));
}

base::Observable<MemberDisplayName> SocialListsUtil::ResolveDisplayName(
    const base::Observable<ProfilePtr>& profile,
    const base::Observable<std::string>& externalName) {
    // Waits for both streams, so an external name has to be emitted even if the profile has a
    // name. A null profile, a missing name and an empty one all lead to the external name, marked
    // with true.
    return base::CombineLatest(
        [](const ProfilePtr& known, const std::string& external) {
            if (known) {
                const auto& fields = known->details().fields();
                const auto name = fields.find("name");
                if (name != fields.end() && !name->second.string_value().empty()) {
                    return MemberDisplayName{name->second.string_value(), false};
                }
            }
            return MemberDisplayName{external, true};
        },
        profile, externalName);
}

}  // namespace social
