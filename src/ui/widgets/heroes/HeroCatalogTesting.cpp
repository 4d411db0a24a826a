/*
 * Sets up a test client with the real hero and item config: the constructor converts JSON files to
 * the chunks that the client loads, then hands the client's root to the UI store. The destructor
 * takes the UI singleton down again, so the next test starts with a new one.
 */
#include "ui/widgets/heroes/HeroCatalogTesting.h"

#include "base/Files.h"
#include "base/TestFolder.h"
#include "heroes/gears/GearsManager.h"
#include "heroes/roster/CharactersManager.h"
#include "localserver/PackConfig.h"
#include "platform/buffs/BuffsManager.h"
#include "platform/catalogs/StatTypesManager.h"
#include "platform/catalogs/TagsManager.h"
#include "platform/localization/LocalizationManager.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"

namespace ui {

// A free function, because its result is needed before the base class is constructed. The caller's
// additional managers come first in the list.
static platform::TestPlayer::ManagerTypes Managers(platform::TestPlayer::ManagerTypes all) {
    for (const auto& create : {platform::CreateManager<platform::LocalizationManager>,
                               platform::CreateManager<platform::BuffsManager>,
                               platform::CreateManager<platform::StatTypesManager>,
                               platform::CreateManager<platform::TagsManager>,
                               platform::CreateManager<economy::GamestoreManager>,
                               platform::CreateManager<heroes::GearsManager>,
                               platform::CreateManager<heroes::CharactersManager>}) {
        all.push_back(create);
    }
    return all;
}

HeroCatalogTest::HeroCatalogTest(const ManagerTypes& more, std::vector<std::string> config)
    : EconomyTest(Managers(more)) {
    const base::TestFolder folder;
    for (const char* const name :
         {"characters", "gamestore", "gears", "inventory", "localize", "stat_types", "tags"}) {
        config.emplace_back(name);
    }
    for (const std::string& name : config) {
        // The path is relative, so the tests must run from the folder that contains "content".
        const auto text = base::ReadFile("content/config/" + name + ".json");
        base::WriteFile(folder / (name + ".chunk"),
                        localserver::ReadConfig(text).SerializeAsString());
    }
    // The chunks must all be written by now, and the store gets the root only after the assets are
    // loaded.
    client.Assets.Load(folder / "");
    client.LoadAssets();
    GameUIManager::Instance().Store.Dispatch(SetZEKRoot(client.Root));
}

// Runs before the base class is torn down, so the store does not outlive the client whose root it
// holds.
HeroCatalogTest::~HeroCatalogTest() { GameUIManager::Destroy(); }

}  // namespace ui
