/*
 * Runs the dropbox and wishlist managers against local server services and checks what they
 * publish. State reaches the managers through answers to their requests, server pushes and
 * reloaded assets, and `WaitFor` is used where a push arrives in its own time. Wishlist
 * expectations go through `Wish`, which tells a missing wishlist ("none") from one without picks
 * ("").
 */
#include "base/Text.h"
#include "drop/assets/wishlists/client/wishlists.pb.h"
#include "drop/services/wishlists/game/v1/wishlists.methods.h"
#include "economy/drops/DropboxManager.h"
#include "economy/drops/WishlistsManager.h"
#include "economy/testing/EconomyTest.h"
#include "localserver/DropboxService.h"
#include "localserver/WishlistsService.h"
#include "zek/assets/brokerage/common/brokerage.pb.h"

namespace economy {
namespace {

using platform::CreateManager;
using platform::Parse;

class DropsTest : public EconomyTest {
protected:
    DropsTest() : EconomyTest({CreateManager<DropboxManager>, CreateManager<WishlistsManager>}) {
        client.Server.Get<localserver::DropboxService>();
        client.Server.Get<localserver::WishlistsService>();
    }

    void PutWishlist(const std::string& text) {
        client.Assets.Put("wishlists", "w", Parse<WishlistWithState::Asset>("i_d: 'w' " + text));
        client.LoadAssets();
    }
    /// Returns the picks, followed by "!" if the wishlist is complete: "a,b!".
    std::string Wish() const {
        const auto wishlist = wishlists.Wishlists().Find("w");
        if (!wishlist) return "none";
        return base::Join(wishlist->Slots(), ",") + (wishlist->IsActivated() ? "!" : "");
    }

    DropboxManager& boxes = client.Get<DropboxManager>();
    WishlistsManager& wishlists = client.Get<WishlistsManager>();
};

TEST_F(DropsTest, ADropboxFollowsTheServer) {
    client.Assets.Put(
        "server-economy", "dropbox/box",
        Parse<BrokerageListAsset::Message>("entries {type: 'itm' i_d: 'a' quantity: '1'}"
                                           "entries {type: 'itm' i_d: 'b' quantity: '1'}"));
    Login();
    boxes.OnLogin().Get();
    std::string seen;
    const auto sub = boxes.ObserveOne("mine").Subscribe(
        [&](const DropboxManager::BoxPtr& box) { seen = box->ToString(); });
    // There is no box called "mine" yet, so the subscription has emitted nothing.
    EXPECT_EQ(seen, "");
    boxes.Debug_InitDropbox("mine").Get();
    WaitFor([&] { return seen == "mine Active Slots = 2: a, b, "; });
    boxes.Debug_PickDropbox("mine").Get();
    // The pick takes "a" and its slot no longer counts as active, which leaves "b".
    WaitFor([&] { return seen == "mine Active Slots = 1: b, "; });
    WaitFor([&] { return ItemQuantity("a") == 1; });

    boxes.OnLogout().Get();
    EXPECT_TRUE(boxes.Boxes().empty());
    boxes.OnLogin().Get();
    // The box outlives the logout because the server still holds it; only the local copy was
    // cleared.
    EXPECT_EQ(boxes.Boxes().size(), 1);
}

TEST_F(DropsTest, PicksSurviveWhileTheConfigLacksTheirWishlist) {
    const std::string choices = "slot_capacity: 2 choices {i_d: 'a'} choices {i_d: 'b'}";
    PutWishlist(choices);
    wishlists.OnLogin().Get();
    EXPECT_EQ(Wish(), "none");  // a wishlist without a kind is left out
    PutWishlist("kind: 'k' " + choices);
    EXPECT_EQ(Wish(), "");
    wishlists.SetWishlist("w", {"b"}).Get();
    EXPECT_EQ(Wish(), "b");
    // "x" isn't among the choices. The call throws, and the valid picks that follow still go
    // through.
    EXPECT_THROW(wishlists.SetWishlist("w", {"x"}).Get(), std::exception);
    wishlists.SetWishlist("w", {"b", "a"}).Get();
    // Two picks fill the capacity of 2, which adds the "!". Their order is kept, though the
    // choices list "a" first.
    EXPECT_EQ(Wish(), "b,a!");

    // Dropping the kind hides the wishlist but not the stored picks, which return with the next
    // config without another fetch.
    PutWishlist(choices);
    EXPECT_EQ(Wish(), "none");
    PutWishlist("kind: 'k' " + choices);
    EXPECT_EQ(Wish(), "b,a!");
}

TEST_F(DropsTest, TheLastWishWins) {
    PutWishlist("kind: 'k' slot_capacity: 2 choices {i_d: 'a'} choices {i_d: 'b'}");
    wishlists.OnLogin().Get();
    // Holding one answer back lets the other overtake it. The held one must not overwrite the
    // newer wish when it arrives.
    const auto answer = client.Server.HoldNext(
        drop::services::wishlists::game::v1::WishlistsServiceMethods::SetWishlist);
    const auto first = wishlists.SetWishlist("w", {"a"});
    const auto second = wishlists.SetWishlist("w", {"b"});
    WaitFor([&] { return first.IsDone() || second.IsDone(); });
    answer();
    first.Get();
    second.Get();
    EXPECT_EQ(Wish(), "b");
}

}  // namespace
}  // namespace economy
