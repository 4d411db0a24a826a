/*
 * Runs the catalog managers in a test client and checks what they make of the assets they receive.
 * A manager's test puts messages into the client's store, and LoadAssets then delivers them, so
 * several Puts before one LoadAssets arrive as one update. Afterwards the test compares the
 * manager's state or the values that its observables have published.
 */
#include <gtest/gtest.h>

#include "platform/catalogs/AIProfilesManager.h"
#include "platform/catalogs/EnvironmentsManager.h"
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
    // The category isn't loaded yet, so the tag must appear without one instead of being held
    // back.
    put("strong", "attack");
    put("odd", "");
    client.LoadAssets();
    EXPECT_EQ(manager.TagMap().Find("strong")->Category, nullptr);

    TagsManager::Category category;
    category.set_i_d("attack");
    client.Assets.Put("tags", "attack", category);
    client.LoadAssets();
    // The tag must have been rebuilt with the very category object that the map holds.
    EXPECT_EQ(manager.TagMap().Find("strong")->Category, manager.CategoryMap().Find("attack"));
    EXPECT_EQ(manager.TagMap().Find("odd")->Category, nullptr);
}

TEST(StatTypesManager, TheLastAssetWithAnIdWinsAndThoseWithoutIdAreIgnored) {
    TestClient client({CreateManager<StatTypesManager>});
    int order = 0;
    for (const char* id : {"health", "might", "", "health"}) {
        StatTypesManager::StatType type;
        type.set_i_d(id);
        // The order runs from 1 to 4 and also serves as the asset key, so both health entries are
        // stored, and the 4 checked below identifies the later one.
        type.set_order(++order);
        client.Assets.Put("stat_types", std::to_string(order), type);
    }
    client.LoadAssets();
    const auto types = client.Get<StatTypesManager>().StatTypes();
    EXPECT_EQ(types.Ids(), (std::vector<std::string>{"health", "might"}));
    EXPECT_EQ(types.Find("health")->order(), 4);
}

TEST(AIProfilesManager, SortsProfilesByDifficulty) {
    TestClient client({CreateManager<AIProfilesManager>});
    const auto put = [&](const std::string& id, std::optional<int64_t> difficulty) {
        AIProfilesManager::AIProfile profile;
        profile.set_i_d(id);
        if (difficulty) profile.mutable_difficulty()->set_value(*difficulty);
        client.Assets.Put("ai_profiles", id, profile);
    };
    // The ids b and e tie and must stay in this order. The profile c has no difficulty and counts
    // as 0, which puts it between -1 and 32768.
    put("a", 65536);
    put("b", 32768);
    put("c", std::nullopt);
    put("d", -1);
    put("e", 32768);
    client.LoadAssets();
    const auto profiles = client.Get<AIProfilesManager>().AIProfiles();
    EXPECT_EQ(profiles.Ids(), (std::vector<std::string>{"d", "c", "b", "e", "a"}));
}

TEST(AIProfilesManager, UsesTheIdAsNameOnlyIfAProfileHasNone) {
    AIProfilesManager::AIProfile profile;
    profile.set_i_d("hard");
    EXPECT_EQ(Name(profile), "hard");
    // This creates an empty message, after which the field counts as set and the id is no longer
    // used.
    profile.mutable_presentable()->mutable_name_localized();
    EXPECT_EQ(Name(profile), "");
}

struct EnvironmentsManagerTest : testing::Test {
    void Put(const std::string& id, const std::string& label, bool required) {
        Environment::Message environment;
        environment.set_i_d(id);
        environment.set_addressable_label(label);
        environment.set_required_for_p_v_p(required);
        Client.Assets.Put("environments", id, environment);
    }

    static std::vector<std::string> Ids(const EnvironmentsManager::EnvironmentList& environments) {
        std::vector<std::string> ids;
        for (const auto& each : environments) ids.push_back(each->ID());
        return ids;
    }

    // Must stay above Manager, which is initialised from it: members are initialised in the order
    // of their declaration.
    TestClient Client{{CreateManager<EnvironmentsManager>}};
    EnvironmentsManager& Manager = Client.Get<EnvironmentsManager>();
};

TEST_F(EnvironmentsManagerTest, RequestsBeforeTheFirstDataWaitOrThrow) {
    EXPECT_THROW(Manager.TryGetEnvironment("harbour"), base::InvalidOperationError);
    const auto environments = Manager.GetEnvironments();
    EXPECT_FALSE(environments.IsDone());
    Put("harbour", "", false);
    Client.LoadAssets();
    EXPECT_EQ(environments.Get().Find("harbour"), Manager.TryGetEnvironment("harbour"));
    EXPECT_EQ(Manager.TryGetEnvironment("attic"), nullptr);
}

TEST_F(EnvironmentsManagerTest, OnlineFightsNeedTheDownloadLabelsOfTheirArenas) {
    using Labels = EnvironmentsManager::Labels;
    std::vector<Labels> published;
    const auto subscription =
        Manager.RequiredPvPLabelsAsObservable({"heroes", "", "sea"})
            .Subscribe([&](const Labels& each) { published.push_back(each); });
    // The arena cellar has no label, and sea occurs in two arenas and in the extras, so the first
    // published list is sea, then heroes.
    Put("attic", "roofs", false);
    Put("cellar", "", true);
    Put("harbour", "sea", true);
    Put("quay", "sea", true);
    Client.LoadAssets();
    // The arena attic isn't required yet, so its new label publishes nothing. Once it is required,
    // it comes first among the arenas, and so does its label.
    Put("attic", "towers", false);
    Client.LoadAssets();
    Put("attic", "towers", true);
    Client.LoadAssets();
    EXPECT_EQ(published, (std::vector<Labels>{{"sea", "heroes"}, {"towers", "sea", "heroes"}}));
}

TEST_F(EnvironmentsManagerTest, TheProviderDecidesWhetherAnArenaIsAvailable) {
    using Names = std::vector<std::string>;
    Put("attic", "", false);
    Put("harbour", "", false);
    Client.LoadAssets();
    int changes = 0;
    const auto subscription =
        Manager.TryGetEnvironment("attic")->Changed().Subscribe([&] { ++changes; });
    Manager.SetAvailabilityProvider([](const Environment& environment) -> base::Task<bool> {
        co_return environment.ID() != "attic";
    });
    Manager.RefreshAvailability().Get();
    // One call comes from subscribing, which publishes the current state, and one from the
    // refresh, which makes attic unavailable.
    EXPECT_EQ(changes, 2);
    EXPECT_EQ(Ids(Manager.UnavailableEnvironments()), Names{"attic"});

    // The new arena quay counts as available although the provider hasn't been asked about it,
    // while attic stays unavailable across the reload.
    Put("quay", "", false);
    Client.LoadAssets();
    EXPECT_EQ(Ids(Manager.AvailableEnvironments()), (Names{"harbour", "quay"}));

    Manager.SetAvailabilityProvider(nullptr);
    // Setting the provider changes no arena by itself; only the refresh makes attic available
    // again.
    Manager.RefreshAvailability().Get();
    EXPECT_FALSE(Manager.RefreshRequired());
    EXPECT_TRUE(Manager.UnavailableEnvironments().empty());
}

}  // namespace
}  // namespace platform
