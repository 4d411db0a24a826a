#include "ui/widgets/heroes/HeroCatalogTesting.h"

#include "base/Files.h"
#include "base/TestFolder.h"
#include "heroes/gears/GearsManager.h"
#include "heroes/roster/CharactersManager.h"
#include "localserver/PackConfig.h"
#include "platform/assets/Any.h"
#include "platform/buffs/BuffsManager.h"
#include "platform/catalogs/StatTypesManager.h"
#include "platform/catalogs/TagsManager.h"
#include "trov/assets/cosmetics/common/presentables/cosmetics.pb.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"

namespace ui {

HeroCatalogTest::HeroCatalogTest(const std::string& hero, const std::string& portrait)
    : EconomyTest({platform::CreateManager<platform::BuffsManager>,
                   platform::CreateManager<platform::StatTypesManager>,
                   platform::CreateManager<platform::TagsManager>,
                   platform::CreateManager<heroes::GearsManager>,
                   platform::CreateManager<heroes::CharactersManager>}) {
    const base::TestFolder folder;
    for (const char* const name : {"characters", "stat_types"}) {
        const auto config = base::ReadFile("content/config/" + std::string(name) + ".json");
        base::WriteFile(folder / (std::string(name) + ".chunk"),
                        localserver::ReadConfig(config).SerializeAsString());
    }
    client.Assets.Load(folder / "");
    trov::assets::cosmetics::common::presentables::CosmeticPresentable look;
    look.set_portrait(portrait);
    PutItem("cosmetic/" + hero, "",
            "presentable {} presentables {sources {data {" +
                zek::assets::proto2any::common::Pack(look).ShortDebugString() + "}}}");
    client.LoadAssets();
    GameUIManager::Instance().Store.Dispatch(SetZEKRoot(client.Root));
}

HeroCatalogTest::~HeroCatalogTest() { GameUIManager::Destroy(); }

}  // namespace ui
