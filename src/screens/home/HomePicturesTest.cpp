/*
 * Renders the home menu with a fixed player, menu entries, message and currencies, and compares
 * the result with reference pictures for different window shapes. Home fills the global store
 * first, then creates an offscreen interface of the given width, shows the screen and waits for
 * its images before it reads the pixels. It resets the global state at the end, so each call
 * starts from the same point.
 */
#include <gtest/gtest.h>

#include "economy/inventory/InventoryState.h"
#include "landing/assets/home/client/home.pb.h"
#include "screens/ScreensTesting.h"
#include "screens/home/HomeMenuScreen.h"
#include "screens/home/TrovHeader.h"
#include "screens/home/inbox/InboxTesting.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/store/RootSelectors.h"
#include "ui/core/store/RootState.h"
#include "ui/core/utils/TrovBackground.h"
#include "ui/foundation/ShapesTesting.h"
#include "ui/foundation/UIDocument.h"
#include "ui/foundation/cache/AsyncImage.h"
#include "ui/foundation/screens/ScreenManager.h"

namespace ui {
namespace {

// Takes the protobuf text format; fields that are left out keep their defaults, so the banner
// entry needs only an ID and a location.
engagement::SideNavPtr Entry(const std::string& text) {
    using Asset = landing::assets::home::client::SideNav;
    return std::make_shared<const engagement::SideNav>(
        std::make_shared<const Asset>(platform::Parse<Asset>(text)));
}

void Own(const char* currency, double quantity) {
    const auto state = std::make_shared<economy::InventoryResourceState>(currency);
    economy::InventoryResourceState::Record record;
    record.set_quantity(quantity);
    // The quantity takes the path of an inventory record, and is published before the state goes
    // into the store.
    state->OnRecord(record);
    state->PublishQuantity();
    using Resources = std::remove_cvref_t<decltype(RootSelectors::InventoryResourcesConnector)>;
    GameUIManager::Instance().Store.Dispatch(Resources::UpsertOne(state));
}

/// The home screen on a device that can't render heroes. The stage behind it isn't part of the
/// picture.
engine::Image Home(float width) {
    auto& store = GameUIManager::Instance().Store;
    PlayerData player;
    player.Avatar = "aska_base_portrait";
    player.Level = 12;
    player.Name = "Mirabel";
    player.XP = 60;
    player.MaxXP = 100;
    store.Dispatch(SetPlayerData(player));
    store.Dispatch(decltype(RootSelectors::HomeSideNavsConnector)::AddAll({
        Entry("i_d: 'inbox' location: 'left' icon: 'icon_side_menu_all_mail' "
              "label { translated: 'Inbox' }"),
        Entry("i_d: 'summon' location: 'left' label { translated: 'Summon' }"),
        Entry("i_d: 'store' location: 'left' label { translated: 'Store' }"),
        Entry("i_d: 'items' location: 'bottom' label { translated: 'Items' }"),
        Entry("i_d: 'goals' location: 'bottom' label { translated: 'Goals' }"),
        Entry("i_d: 'social' location: 'bottom' label { translated: 'Social' }"),
        Entry("i_d: 'play' location: 'right' label { translated: 'Play' }"),
        Entry("i_d: 'motd' location: 'banner'"),
    }));
    PublishMessages(
        {"title_localized {translated: 'Night market'} message_localized {translated: "
         "'Double dust in all rifts'} image: 'banner-cup'"});
    Own("currency/sc", 12480);
    Own("currency/hc", 350);
    // The pose is static and not part of the screen, so it can be set before the screen exists,
    // and has to be cleared again at the end.
    HomeMenuScreen::SetNo3DModelPose("aska_pose");

    TestInterface test({}, TestInterface::Outputs::Offscreen, {}, {width, 720});
    engine::Node& node = engine::Node::Create("Interface");
    // The node stays inactive until the layout name is set and both components are there, so that
    // they start with everything in place.
    node.SetActive(false);
    node.AddComponent<UIDocument>().Layout = "Main";
    auto& screens = node.AddComponent<ScreenManager>();
    node.SetActive(true);
    // The cast to a reference throws if the header has another type, so the test can't go on with
    // a wrong one.
    dynamic_cast<TrovHeader&>(*screens.Header()).Init();
    const auto data = std::make_shared<HomeMenuScreenData>();
    data->BgType = TrovBackgroundType::PROFILE;
    screens.ShowScreen<HomeMenuScreen>(data);
    const auto isLoading = [](AsyncImage* image) { return image->IsLoading(); };
    // Time runs before the first check, because a screen that has just been requested may have no
    // image loading yet. After that, the loop goes on in steps of two seconds while at least one
    // image is still loading.
    do {
        test.RunSeconds(2);
    } while (std::ranges::any_of(screens.Root()->All<AsyncImage>(), isLoading));
    const auto picture = test.Application.ReadScreen();
    HomeMenuScreen::SetNo3DModelPose("");
    // Drops the store with the entries, messages and quantities dispatched above, so that they
    // don't add up over several widths.
    GameUIManager::Destroy();
    return picture;
}

TEST(HomePictures, TheMenuAroundAHero) {
    EXPECT_TRUE(LooksInEachShape("screens/home/testing/Home", Home));
}

}  // namespace
}  // namespace ui
