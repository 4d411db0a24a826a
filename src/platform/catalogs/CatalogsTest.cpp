#include <gtest/gtest.h>

#include "platform/catalogs/StatTypesManager.h"
#include "platform/catalogs/TagsManager.h"
#include "platform/testing/TestClient.h"

namespace platform {
namespace {

TEST(TagsManager, TagsFindTheirCategoriesWhicheverComesFirst) {
    TestClient client({CreateManager<TagsManager>});
    const auto& manager = client.Get<TagsManager>();
    const auto put = [&](const std::string& id, const std::string& category) {
        TagWithState::Tag tag;
        tag.set_i_d(id);
        tag.set_category(category);
        client.Assets.Put("tags", id, tag);
    };
    put("strong", "attack");
    put("odd", "");
    client.LoadAssets();
    EXPECT_EQ(manager.TagMap().Find("strong")->Category, nullptr);

    TagsManager::Category category;
    category.set_i_d("attack");
    client.Assets.Put("tags", "attack", category);
    client.LoadAssets();
    EXPECT_EQ(manager.TagMap().Find("strong")->Category, manager.CategoryMap().Find("attack"));
    EXPECT_EQ(manager.TagMap().Find("odd")->Category, nullptr);
}

TEST(StatTypesManager, OfOneIdTheLaterAssetCountsAndWithoutAnIdNone) {
    TestClient client({CreateManager<StatTypesManager>});
    int order = 0;
    for (const char* id : {"health", "might", "", "health"}) {
        StatTypesManager::StatType type;
        type.set_i_d(id);
        type.set_order(++order);
        client.Assets.Put("stat_types", std::to_string(order), type);
    }
    client.LoadAssets();
    const auto types = client.Get<StatTypesManager>().StatTypes();
    EXPECT_EQ(types.Ids(), (std::vector<std::string>{"health", "might"}));
    EXPECT_EQ(types.Find("health")->order(), 4);
}

}  // namespace
}  // namespace platform
