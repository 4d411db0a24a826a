/*
 * Checks the exact sequence of what a ServerList publishes, written as one string. A Listener
 * subscribes to all three streams of a list and appends to the same text, so the order between
 * whole lists and single members is tested as well.
 */
#include "social/lists/ServerList.h"

#include <gtest/gtest.h>

#include "base/DisposableCollection.h"
#include "base/Text.h"
#include "social/assets/lists/common/lists.pb.h"

namespace social {
namespace {

// Has nothing but an id. The list compares members by identity in Replace and by id in Add and
// Remove, so tests can create two different members with one id.
class Member : public ISocialServerListMember {
public:
    explicit Member(std::string id) : _id(std::move(id)) {}

    std::string PlayerId() const override { return _id; }
    base::Observable<std::string> PlayerIdObservable() const override { return {}; }
    DiscordUserPtr ExternalAccount() const override { return nullptr; }
    base::Observable<DiscordUserPtr> ExternalAccountObservable() const override { return {}; }
    bool CanSendInviteOffline() const override { return false; }
    base::Observable<ProfilePtr> Profile() const override { return {}; }
    base::Observable<PresencePtr> Presence() const override { return {}; }
    base::Observable<MemberDisplayName> DisplayName() const override { return {}; }

private:
    const std::string _id;
};

/// Records what a list publishes: "[a b]" for its members, "+a" and "-a" for single ones.
struct Listener {
    explicit Listener(const ServerList& list) {
        // The stream starts with the current list; skipping it leaves only the changes.
        Subs.Add(list.MembersObservable().Skip(1).Subscribe([this](const MemberList& members) {
            std::vector<std::string> ids;
            for (const auto& member : members) ids.push_back(member->PlayerId());
            Heard += "[" + base::Join(ids, " ") + "]";
        }));
        Subs.Add(list.MemberAddedObservable().Subscribe(
            [this](const MemberPtr& member) { Heard += "+" + member->PlayerId(); }));
        Subs.Add(list.MemberRemovedObservable().Subscribe(
            [this](const MemberPtr& member) { Heard += "-" + member->PlayerId(); }));
    }

    // Returns what was heard since the last call and starts afresh.
    std::string Take() { return std::exchange(Heard, ""); }

    std::string Heard;
    base::DisposableCollection Subs;
};

TEST(ServerList, PublishesOnlyDifferences) {
    const auto a = std::make_shared<Member>("a"), b = std::make_shared<Member>("b"),
               c = std::make_shared<Member>("c");
    ServerList list(assets::lists::common::LIST_TYPE_FRIENDS);
    Listener listener(list);
    // Each row builds on the list that the one before it left. {b, a} has the same members as [a
    // b], so nothing is heard, and the order stays. After the empty list, a is published
    // individually, because only Clear starts over.
    const std::tuple<MemberList, bool, std::string> updates[] = {
        {{a, b, a}, true, "[a b]"},  // the first members aren't published individually
        {{b, a}, false, ""},        {{c, b}, true, "[b c]-a+c"},
        {{}, true, "[]-b-c"},       {{a}, true, "[a]+a"},
    };
    for (const auto& [members, differs, heard] : updates) {
        EXPECT_EQ(list.Replace(members), differs);
        EXPECT_EQ(listener.Take(), heard);
    }
    // After Clear, b counts as a first member again, so there is no "+b".
    list.Clear();
    list.Replace({b});
    EXPECT_EQ(listener.Take(), "[][b]");
}

TEST(ServerList, HasNoDuplicatesAndListsRecentPlayersFirst) {
    const std::pair<ListType, std::string> cases[] = {
        {assets::lists::common::LIST_TYPE_FRIENDS, "[a]+a[a b]+b[b a]+a[a]-b"},
        {assets::lists::common::LIST_TYPE_RECENT_PLAYERS, "[a]+a[b a]+b[a b]+a[a]-b"}};
    for (const auto& [type, heard] : cases) {
        ServerList list(type);
        Listener listener(list);
        // The second "a" is a new object with a known id. Friends go from [a b] to [b a] and
        // recent players from [b a] to [a b], without a "-a".
        for (const char* id : {"a", "b", "a"}) list.Add(std::make_shared<Member>(id));
        list.Remove("b");
        // An unknown id publishes nothing.
        list.Remove("nobody");
        EXPECT_EQ(listener.Take(), heard);
    }
}

}  // namespace
}  // namespace social
