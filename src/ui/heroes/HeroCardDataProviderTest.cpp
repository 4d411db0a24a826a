/*
 * Checks that the hero card provider answers a reward entry with a hero card, and with null if the
 * hero doesn't exist. The fixture starts an economy client with the managers it lists, feeds it
 * two real configs and a made-up cosmetic item, and hands the client's root to the interface's
 * store. The test then asks the card manager for cards by type and id, which reaches the provider
 * only after its registration.
 */
#include "ui/heroes/HeroCardDataProvider.h"

#include "base/Files.h"
#include "base/TestFolder.h"
#include "economy/brokerage/SimpleBrokerage.h"
#include "economy/testing/EconomyTest.h"
#include "heroes/gears/GearsManager.h"
#include "heroes/roster/CharactersManager.h"
#include "localserver/PackConfig.h"
#include "platform/buffs/BuffsManager.h"
#include "platform/catalogs/StatTypesManager.h"
#include "platform/catalogs/TagsManager.h"
#include "trov/assets/cosmetics/common/presentables/cosmetics.pb.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/heroes/HeroCardData.h"

namespace ui {
namespace {

class HeroRewards : public economy::EconomyTest {
protected:
    HeroRewards()
        : EconomyTest({platform::CreateManager<platform::BuffsManager>,
                       platform::CreateManager<platform::StatTypesManager>,
                       platform::CreateManager<platform::TagsManager>,
                       platform::CreateManager<heroes::GearsManager>,
                       platform::CreateManager<heroes::CharactersManager>}) {
        const base::TestFolder folder;
        // Each JSON config is converted to a serialised message, so "characters.json" becomes
        // "characters.chunk" in the temporary folder.
        for (const char* const name : {"characters", "stat_types"}) {
            const auto config = base::ReadFile("content/config/" + std::string(name) + ".json");
            base::WriteFile(folder / (std::string(name) + ".chunk"),
                            localserver::ReadConfig(config).SerializeAsString());
        }
        client.Assets.Load(folder / "");
        const trov::assets::cosmetics::common::presentables::CosmeticPresentable look;
        // The look has no fields set. It is packed and printed as text so that it can be spliced
        // into the item's definition, which is text too.
        PutItem("cosmetic/torv", "",
                "presentable {} presentables {sources {data {" +
                    zek::assets::proto2any::common::Pack(look).ShortDebugString() + "}}}");
        client.LoadAssets();
        GameUIManager::Instance().Store.Dispatch(SetZEKRoot(client.Root));
    }
    // The manager is a singleton and would otherwise outlive the fixture, with the root of a
    // client that is gone.
    ~HeroRewards() override { GameUIManager::Destroy(); }
};

TEST_F(HeroRewards, LookLikeTheirCards) {
    HeroCardDataProvider::RegisterHeroCardDataProvider();
    for (const auto& [id, isKnown] : {std::pair("torv", true), std::pair("nobody", false)}) {
        const auto card = BrokerageCardDataManager::Get()
                              .TryGetProviderCardAsync(
                                  std::make_shared<economy::SimpleBrokerageEntry>("chr", id, 1))
                              .Get();
        // This must be an assertion that ends the test, because the lines below dereference the
        // card. For "nobody" null is the expected result, and the loop goes on.
        ASSERT_EQ(card != nullptr, isKnown) << id;
        if (!card) continue;
        EXPECT_EQ(card->TemplateKey(), "HeroCardPortraitElement");
        // A cast to a reference throws on a wrong type, so other template data fails the test
        // here.
        const auto& shown = dynamic_cast<const HeroCardData&>(*card->TemplateData);
        EXPECT_EQ(shown.Character()->Now()->TemplateID, id);
        EXPECT_EQ(shown.Level(), 1);
    }
}

}  // namespace
}  // namespace ui
