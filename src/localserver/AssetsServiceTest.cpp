/*
 * Tests lookups, temporary systems and the publishing of chunks against real servers. The assets
 * are Terms; in the tests that load files, each is named after its chunk, so a lookup shows
 * whether that chunk is in use. Time is moved with a test clock.
 */
#include "localserver/AssetsService.h"

#include <gtest/gtest.h>

#include "base/Clock.h"
#include "base/Files.h"
#include "base/TestFolder.h"
#include "localserver/ContentServer.h"
#include "localserver/Server.h"
#include "localserver/World.h"
#include "zek/assets/localization/common/localization.pb.h"

namespace localserver {
namespace {

TEST(AssetsService, ServicesCanReadServerOnlyDefinitions) {
    using zek::assets::localization::common::Term;
    Server server;
    auto& assets = server.Get<AssetsService>();
    const auto put = [&](const char* system, const char* id, const char* text) {
        Term term;
        term.mutable_default_()->set_translated(text);
        assets.Put(system, id, term);
    };
    put("localize", "a", "old");
    // This lookup fills the cache, so the later check for "new" fails if Put doesn't clear it.
    EXPECT_TRUE(assets.Find<Term>("a"));
    put("localize", "a", "new");
    put("server-secrets", "b", "secret");
    // "b" counts as well, although its system is missing from the index below.
    EXPECT_EQ(assets.All<Term>().size(), 2);
    EXPECT_EQ(assets.Find<Term>("a")->default_().translated(), "new");
    EXPECT_FALSE(assets.Find<Term>("c"));
    ASSERT_EQ(assets.Index().chunk_lists_size(), 1);
    EXPECT_EQ(assets.Index().chunk_lists(0).system(), "localize");
}

TEST(AssetsService, SupportsTemporaryAssets) {
    using zek::assets::localization::common::Term;
    base::TestClock clock;
    const base::TestFolder folder;
    for (const char* const name : {"localize", "localize@2h"}) {
        zek::assets::data::common::Chunk chunk;
        PutAsset(chunk, Term().GetTypeName(), name, Term().SerializeAsString());
        base::WriteFile(folder / (std::string(name) + ".chunk"), chunk.SerializeAsString());
    }
    Server server;
    // The players' world is opened before loading, since loading a temporary system asks it for
    // the current period.
    server.Get<World>().Open(folder / "players");
    auto& assets = server.Get<AssetsService>();
    assets.Load(folder.Path());
    const auto index = assets.Index();
    ASSERT_EQ(index.chunk_lists_size(), 1);
    ASSERT_EQ(index.chunk_lists(0).chunks_size(), 2);
    ASSERT_EQ(index.condition_valid_time_windows_size(), 1);
    const auto& condition = index.condition_valid_time_windows(0);
    // The temporary chunk is the second one because systems are listed by name.
    EXPECT_EQ(condition.condition_hash(), index.chunk_lists(0).chunks(1).condition_hash());
    EXPECT_EQ(base::ToUtcTime(condition.valid_windows(0).end()),
              base::Clock::Now() + std::chrono::hours(2));
    EXPECT_TRUE(assets.Find<Term>("localize@2h"));
    // The system ends at exactly this time, so it must be gone already.
    clock.Advance(std::chrono::hours(2));
    EXPECT_FALSE(assets.Find<Term>("localize@2h"));
    EXPECT_TRUE(assets.Find<Term>("localize"));
    EXPECT_EQ(assets.Index().chunk_lists(0).chunks_size(), 1);

    // The next server with these players has it again, for a new period that continues after a
    // restart.
    const auto again = base::Clock::Now() + std::chrono::hours(2);
    // Counted from the start, the first period ended at 2:00 and the next one ends at 4:00. The
    // restarts happen at 2:50 and 3:40 and must both arrive at 4:00.
    for (int restart = 0; restart < 2; ++restart) {
        clock.Advance(std::chrono::minutes(50));
        Server next;
        next.Get<World>().Open(folder / "players");
        next.Get<AssetsService>().Load(folder.Path());
        EXPECT_EQ(next.Get<AssetsService>().EndOf<Term>("localize@2h"), again);
    }

    // It also returns while the server is running.
    EXPECT_EQ(assets.All<Term>().size(), 2);
    // EndOf doesn't run scheduled changes. The lookup above has run the one that was due at 3:00,
    // and the time is now 3:40.
    EXPECT_EQ(assets.EndOf<Term>("localize@2h"), again);
    EXPECT_EQ(assets.Index().chunk_lists(0).chunks_size(), 2);
}

TEST(AssetsService, ProvidesTheChunksThatAnEarlierServerListed) {
    using zek::assets::localization::common::Term;
    const base::TestFolder folder;
    for (const char* const name : {"localize", "de-DE/localize"}) {
        zek::assets::data::common::Chunk chunk;
        PutAsset(chunk, Term().GetTypeName(), name, Term().SerializeAsString());
        base::WriteFile(folder / (std::string(name) + ".chunk"), chunk.SerializeAsString());
    }
    const auto start = [&](Server& server, ContentServer& content) -> AssetsService& {
        auto& assets = server.Add<AssetsService>(&content);
        assets.Load(folder.Path());
        return assets;
    };
    Server earlier, later;
    ContentServer earlierContent, laterContent;
    const auto index = start(earlier, earlierContent).Index("de-DE");
    // The later server never builds a German index on request, so the chunk can only come from
    // PublishAll.
    start(later, laterContent).PublishAll();
    // The id is derived from the chunk's content, so both servers arrive at the same one.
    const std::string id = index.chunk_lists(0).chunks(0).chunk_i_d();
    EXPECT_TRUE(laterContent.Get("/config/" + id + ".chunk"));
}

}  // namespace
}  // namespace localserver
