#include "localserver/AssetsService.h"

#include <gtest/gtest.h>

#include "localserver/Server.h"
#include "zek/assets/localization/common/localization.pb.h"

namespace localserver {
namespace {

TEST(AssetsService, GivesFeaturesTheDefinitionsAlsoThoseThatClientsNeverSee) {
    using zek::assets::localization::common::Term;
    Server server;
    auto& assets = server.Get<AssetsService>();
    const auto put = [&](const char* system, const char* id, const char* text) {
        Term term;
        term.mutable_default_()->set_translated(text);
        assets.Put(system, id, term);
    };
    put("localize", "a", "old");
    EXPECT_TRUE(assets.Find<Term>("a"));
    put("localize", "a", "new");
    put("server-secrets", "b", "secret");
    EXPECT_EQ(assets.All<Term>().size(), 2);
    EXPECT_EQ(assets.Find<Term>("a")->default_().translated(), "new");
    EXPECT_FALSE(assets.Find<Term>("c"));
    ASSERT_EQ(assets.Index().chunk_lists_size(), 1);
    EXPECT_EQ(assets.Index().chunk_lists(0).system(), "localize");
}

}  // namespace
}  // namespace localserver
