/*
 * Checks how an index of assets turns into a dataset, and how the asset manager loads, caches,
 * retries and refreshes the chunks that an index lists. The first tests call Process directly on
 * an index written as text. The others run a client against a local server: Login hands the
 * manager the index, Frame updates the root, and a subscription to the reader's terms appends what
 * arrives to `seen`, which Expect compares and clears. Delays and expiries run on a test clock, so
 * a test makes them pass by advancing it.
 */
#include "platform/data/AssetManager.h"

#include <google/protobuf/text_format.h>
#include <gtest/gtest.h>

#include "base/Clock.h"
#include "base/Files.h"
#include "base/Operators.h"
#include "base/TestFolder.h"
#include "base/Unhandled.h"
#include "base/testing/Waiting.h"
#include "localserver/AssetsService.h"
#include "localserver/ContentServer.h"
#include "localserver/NotificationsService.h"
#include "localserver/Server.h"
#include "platform/core/ClockManager.h"
#include "platform/core/Root.h"
#include "platform/core/storage/FileCache.h"
#include "platform/core/util/AsyncItemBuffer.h"
#include "platform/data/ProcessedDataset.h"
#include "platform/data/TypedAssetBehaviorSubject.h"
#include "platform/notifications/NotificationsManager.h"
#include "platform/testing/TestClient.h"
#include "zek/assets/conditions/common/conditions.pb.h"
#include "zek/assets/localization/common/localization.pb.h"
#include "zek/services/notifications/common/v1/notifications.pb.h"

namespace platform {
namespace {

using namespace std::chrono_literals;
using base::UtcTime;
using zek::assets::data::common::NamespaceChangedNotification;
using zek::assets::localization::common::Language;
using zek::assets::localization::common::Term;
using namespace zek::services::data::game::v1;

// Times in these tests are in seconds since the start of 2024, which is 1704067200 in Unix time.
UtcTime At(int second) { return UtcTime::FromUnix(1704067200 + second); }

// Parses the text form of an index in which @N stands for N seconds after the start of 2024. For
// example, @10 becomes {seconds: 1704067210}. Digits have to follow the @, because std::stoi
// throws if it finds none.
GetAssetsResponse ParseIndex(std::string text) {
    // The replacement contains no @, so the loop ends once the last one is replaced.
    for (size_t at; (at = text.find('@')) != text.npos;) {
        // If the digits run to the end of the text, this is npos, and substr and replace cut the
        // oversized count down to what is left.
        const size_t end = text.find_first_not_of("0123456789", at + 1);
        const int second = std::stoi(text.substr(at + 1, end - at - 1));
        text.replace(at, end - at, "{seconds: " + std::to_string(1704067200 + second) + "}");
    }
    GetAssetsResponse index;
    EXPECT_TRUE(google::protobuf::TextFormat::ParseFromString(text, &index)) << text;
    return index;
}

TEST(ProcessedDataset, ContainsTheCurrentlyValidChunks) {
    struct Case {
        std::string condition;
        int now;
        std::string expected;  ///< the valid asset with its end, then the dataset's expiry
    };
    // A window includes its start but not its end: {10, 20} is valid at 10 and over at 20. The
    // dataset expires at the next moment when something changes, which is the earliest window
    // boundary still ahead, but at 100 at the latest. In the last case, at 45, the asset is valid
    // until 80, yet the dataset expires at 60 because another window starts then. Windows may come
    // in any order, and valid_forever overrides them.
    const Case cases[] = {
        {"valid_forever: true valid_windows {start: @70 end: @80}", 0, "a 100"},
        {"valid_windows {start: @10 end: @20}", 9, "10"},
        {"valid_windows {start: @10 end: @20}", 10, "a@20 20"},
        {"valid_windows {start: @10 end: @20}", 20, "100"},
        {"valid_windows {start: @10 end: @200}", 50, "a@200 100"},
        {"valid_windows {start: @60 end: @70} valid_windows {start: @40 end: @50}", 30, "40"},
        {"valid_windows {start: @40 end: @50} valid_windows {start: @60 end: @70}", 45, "a@50 50"},
        {"valid_windows {start: @60 end: @70} valid_windows {start: @40 end: @80}", 45, "a@80 60"},
    };
    for (const auto& [condition, now, expected] : cases) {
        // The condition 'other' belongs to no chunk and has no windows, so it must not influence
        // the result.
        const auto index = std::make_shared<const GetAssetsResponse>(
            ParseIndex("expires_at: @100 condition_valid_time_windows {condition_hash: 'other'}"
                       "condition_valid_time_windows {condition_hash: 'c' " +
                       condition +
                       "}"
                       "chunk_lists {system: 's' chunks {chunk_i_d: '1' condition_hash: 'c'"
                       "  assets {type_i_d: 't' asset_i_ds: 'a'}}}"));
        const ProcessedDataset dataset = Process(index, At(now));
        std::string result;
        for (const AssetId& id : dataset.GetSystem("s").AssetIds) {
            // EndDate is empty for a chunk that is valid forever, so its asset is printed without
            // an @ part.
            const auto end = dataset.GetSystem("s").ChunksToMetadata.at(id.ChunkId()).EndDate;
            result += id.Id() + (end ? "@" + std::to_string((*end - At(0)) / 1s) : "") + " ";
        }
        result += std::to_string((dataset.Expiry - At(0)) / 1s);
        EXPECT_EQ(result, expected) << condition << " at " << now;
    }
}

TEST(ProcessedDataset, RejectsAnIncompleteIndex) {
    // Besides an index without any fields, these are a chunk whose condition the index doesn't
    // describe, and a window that has an end but no start.
    for (const char* text : {"", "expires_at: @9 chunk_lists {chunks {condition_hash: 'unknown'}}",
                             "expires_at: @9 condition_valid_time_windows {condition_hash: 'c' "
                             "valid_windows {end: @5}}"
                             "chunk_lists {chunks {condition_hash: 'c'}}"}) {
        EXPECT_THROW(Process(std::make_shared<const GetAssetsResponse>(ParseIndex(text)), At(0)),
                     base::FormatError)
            << text;
    }
}

// An asset is identified by its type and id together. Chunk 2 repeats t/a, which chunk 1 already
// provides, so only its u/a is kept. The second list for system 's' replaces the first instead of
// extending it, so 'gone' doesn't appear.
TEST(ProcessedDataset, UsesTheFirstChunkOfAnAssetAndTheLastListOfASystem) {
    const auto dataset = Process(
        std::make_shared<const GetAssetsResponse>(ParseIndex(
            "expires_at: @9 chunk_lists {system: 's' chunks {assets {asset_i_ds: 'gone'}}}"
            "chunk_lists {system: 's'"
            "  chunks {chunk_i_d: '1' assets {type_i_d: 't' asset_i_ds: 'b' asset_i_ds: 'a'}}"
            "  chunks {chunk_i_d: '2' assets {type_i_d: 't' asset_i_ds: 'a'}"
            "                         assets {type_i_d: 'u' asset_i_ds: 'a'}}}")),
        At(0));
    std::string ids;
    for (const AssetId& id : dataset.GetSystem("s").AssetIds) {
        ids += id.TypeId() + id.Id() + id.ChunkId() + " ";
    }
    EXPECT_EQ(ids, "tb1 ta1 ua2 ");
    // A system that the index doesn't list yields an empty result, not an error.
    EXPECT_TRUE(dataset.GetSystem("unknown").AssetIds.empty());
}

Term MakeTerm(const std::string& text) {
    Term term;
    term.mutable_default_()->set_translated(text);
    return term;
}

// Stands for a manager that consumes assets. The name passed to the base class is also the system
// under which the fixture stores its assets.
class Reader : public Manager {
public:
    explicit Reader(platform::Root& root) : Manager(root, "reader") {}
    void Init() override { Terms.emplace(*this); }

    // Empty until Init has run, so Start dereferences it only after the root has been created.
    std::optional<TypedAssetBehaviorSubject<Term>> Terms;
};

class AssetManagerTest : public testing::Test {
protected:
    AssetManagerTest() {
        service.Put("reader", "a", MakeTerm("1"));
        service.Put("reader", "b", MakeTerm("2"));
        service.Put("reader", "language", Language());
        // This is a snapshot. Assets that a test puts into the service later don't change it, so
        // another Login with it asks for the original chunk again.
        index = service.Index();
        // The file from which the client downloads the reader's chunk. Tests damage or remove it
        // to force the fallback to GetChunks.
        path = "/config/" + index.chunk_lists(0).chunks(0).chunk_i_d() + ".chunk";
        Start();
    }
    // A test may already have shut the root down itself, in which case this is the second call.
    ~AssetManagerTest() override { root->Shutdown().Get(); }

    /// Starts the client again, like another run of the program.
    void Start() {
        // Waits until the old client has stopped before a new one opens the same cache folder.
        if (root) root->Shutdown().Get();
        Config config;
        config.URL = server.Url();
        config.Cert = server.Authority();
        // The folder belongs to the fixture and not to the client, so cached chunks survive a
        // restart.
        config.CacheFactory = std::make_shared<FileCacheFactory>(folder.Path());
        config.Downloader = std::make_shared<HttpDownloader>();
        config.ManagerTypes = {CreateManager<ClockManager>, CreateManager<NotificationsManager>,
                               CreateManager<AssetManager>, CreateManager<Reader>};
        root = Root::Create(config);
        // The pointer belongs to the current root, so it has to be fetched again after each start.
        manager = root->GetManagerOfType<AssetManager>();
        subscription = root->GetManagerOfType<Reader>()->Terms->All().Subscribe(
            [this](const std::vector<TypedAsset<Term>>& terms) {
                for (const auto& term : terms) {
                    seen += term.Id.Id() + "=" + term.Value->default_().translated() + " ";
                }
                // The period makes an empty list visible: it is recorded as ".", while no delivery
                // at all leaves `seen` unchanged.
                seen += ".";
            });
    }

    // Because the login data already contains an index, the login needs no GetAssets call. Tests
    // that count fetches or want a failure at the first chunk depend on this.
    void Login() {
        manager->OnLoginData(std::make_shared<const GetAssetsResponse>(index));
        manager->OnLogin().Get();
    }

    void Frame() {
        try {
            root->Update();
        } catch (const base::Exception&) {
            seen += "!";
        }
    }

    /// Runs frames until the reader has received enough, then compares everything since the last
    /// call to `expected`. A period ends each list, and "!" stands for an error in an update.
    void Expect(const std::string& expected) {
        base::RunFramesUntil([&] {
            Frame();
            return seen.size() >= expected.size();
        });
        // The extra frames catch surplus deliveries, which would otherwise slip into the next
        // comparison or go unnoticed.
        for (int i = 0; i < 3; ++i) Frame();
        EXPECT_EQ(std::exchange(seen, ""), expected);
    }

    // Lets a test answer one method of the assets service itself. The request and reply types have
    // to be given explicitly, since they can't be deduced from the handler.
    template <class Request, class Reply, class F>
    void Handle(const char* method, F handler) {
        server.Handle<Request, Reply>("zek.services.data.game.v1.AssetsService", method, handler);
    }

    // The order of these members matters. The server's services use `content`, so it is declared
    // first, and `subscription` comes last so that it is destroyed before `seen`, to which its
    // callback writes.
    base::TestClock clock{At(0)};
    const base::TestFolder folder;
    localserver::ContentServer content;
    localserver::Server server;
    localserver::AssetsService& service = server.Add<localserver::AssetsService>(&content);
    localserver::NotificationsService& pushes = server.Add<localserver::NotificationsService>();
    GetAssetsResponse index;
    std::string path;
    std::shared_ptr<Root> root;
    AssetManager* manager = nullptr;
    std::string seen;
    base::Subscription subscription;
};

TEST_F(AssetManagerTest, LoadsEachChunkOnce) {
    Login();
    Expect("a=1 b=2 .");
    service.Put("reader", "a", MakeTerm("3"));
    service.Put("nobody", "a", MakeTerm("4"));
    manager->ForceRefresh();
    Expect("a=3 b=2 .");
    // One request was for the first chunk and one for the chunk with the changed term. The chunk
    // of "nobody" isn't downloaded because no manager observes it.
    EXPECT_EQ(content.Requests().size(), 2u);

    Start();
    Login();
    Expect("a=1 b=2 .");
    // The new client has no chunks in memory, so an unchanged count proves that the chunk came
    // from the file cache.
    EXPECT_EQ(content.Requests().size(), 2u);
}

TEST_F(AssetManagerTest, SkipsDamagedAssets) {
    const std::string sound = *content.Get(path);
    const std::string id = index.chunk_lists(0).chunks(0).chunk_i_d();
    const auto change = [&](const std::function<void(std::string&)>& damage) {
        // `damage` is copied because the returned function runs after `change` has returned, when
        // a reference to the parameter would dangle.
        return [&, damage] {
            const auto cache = FileCacheFactory(folder.Path()).CreateCache("chunks", "");
            std::string bytes = *cache->Get(id).Get();
            damage(bytes);
            cache->Set(id, bytes).Get();
        };
    };
    struct Run {
        const char* name;
        std::function<void()> before;
        size_t requests;
    };
    // The runs build on each other, and `requests` is the total since the start of the test. In
    // the first, the download fails to parse and the service supplies the chunk, which isn't
    // cached, so the second downloads again and reaches 2. The third reads the cache and stays at
    // 2. Each damaged cache entry then costs one more download, giving 3 and 4. In the last run
    // the bytes were merely altered, so it is the digest that gives them away.
    const Run runs[] = {
        {"a damaged file, which the service replaces by a valid chunk",
         [&] { content.Put(path, "\xff"); }, 1},
        {"the damaged chunk wasn't cached", [&] { content.Put(path, sound); }, 2},
        {"the valid chunk is cached", [] {}, 2},
        {"a damaged chunk in the cache", change([](std::string& bytes) { bytes = "\xff"; }), 3},
        {"is replaced", [] {}, 3},
        {"a valid chunk with different content",
         change([](std::string& bytes) { bytes[bytes.find('1')] = '7'; }), 4},
    };
    for (const Run& run : runs) {
        run.before();
        Start();
        Login();
        Expect("a=1 b=2 .");
        EXPECT_EQ(content.Requests().size(), run.requests) << run.name;
    }

    // Without this the cached chunk would be used and the new file never downloaded.
    std::filesystem::remove_all(folder / "chunks");
    zek::assets::data::common::Chunk chunk;
    // These bytes can't be parsed as a term. Only this asset is dropped, and "b" from the same
    // chunk is still delivered.
    localserver::PutAsset(chunk, Term::descriptor()->full_name(), "a", "\xff");
    localserver::PutAsset(chunk, Term::descriptor()->full_name(), "b", "");
    content.Put(path, chunk.SerializeAsString());
    Start();
    Login();
    Expect("b= .");
}

TEST_F(AssetManagerTest, WorksWithoutACache) {
    // The cache is first opened when chunks are fetched, so it is early enough to block its folder
    // after Start but before Login.
    base::WriteFile(folder / "chunks", "a file where the folder should be");
    Login();
    Expect("a=1 b=2 .");
}

TEST_F(AssetManagerTest, RequestsMissingChunksAgainUntilTheLogout) {
    // With the download failing, each attempt to load the chunk ends in a GetChunks call, which
    // the handler below counts.
    content.SetFault(path, localserver::Fault::NotFound);
    std::atomic<int> calls = 0;
    Handle<GetChunksRequest, GetChunksResponse>("GetChunks", [&](const auto&, auto&) {
        GetChunksResponse response;
        // Call 1 returns no chunks, which counts as an error. Call 2 is the retry after a second
        // and succeeds. Call 3 comes from the restarted client, since chunks from the service
        // aren't cached, and fails again.
        if (++calls == 2) {
            localserver::PutAsset(*response.add_chunks(), Term::descriptor()->full_name(), "a", "");
        }
        return response;
    });
    Login();
    Expect("!");
    clock.Advance(1s);
    Expect("a= .");

    Start();
    Login();
    Expect("!");
    manager->OnLogout().Get();
    clock.Advance(1h);
    for (int i = 0; i < 3; ++i) Frame();
    // A retry was due after a second, but the logout cancelled it, so even an hour later there is
    // no fourth call.
    EXPECT_EQ(calls, 3);
}

TEST_F(AssetManagerTest, AShutdownCancelsWaitUntilIdle) {
    const auto idle = manager->WaitUntilIdle(100);
    root->Shutdown().Get();
    base::RunFramesUntil([&] { return idle.IsDone(); });
    EXPECT_THROW(idle.Get(), base::CancelledError);
}

TEST_F(AssetManagerTest, ContinuesIfAnObserverFails) {
    std::string reported;
    const auto before =
        base::SetUnhandledHandler([&reported](const std::exception_ptr& error, std::string_view) {
            reported += base::MessageOf(error);
        });
    const TypedAssetBehaviorSubject<Language> languages("reader", *manager);
    // Throws the number of languages received as its message. The login delivers one, so "1" shows
    // that the observer was called once and that its exception reached the handler.
    const auto failing = languages.AllValues().Subscribe(
        [](const auto& found) { throw base::Exception(std::to_string(found.size())); });
    Login();
    Expect("a=1 b=2 .");
    EXPECT_EQ(reported, "1");
    // The handler refers to the local `reported`, so it has to be replaced before the test ends.
    base::SetUnhandledHandler(before);
}

TEST_F(AssetManagerTest, ReportsAFailureOnceAndRetriesLater) {
    std::atomic<bool> fails = true;
    const auto mayFail = [&] {
        if (fails) {
            throw localserver::Error(grpc::NOT_FOUND, "not here").With(Language());
        }
    };
    Handle<GetAssetsRequest, GetAssetsResponse>("GetAssets", [&](const auto&, auto&) {
        mayFail();
        return index;
    });
    Handle<GetChunksRequest, GetChunksResponse>("GetChunks", [&](const auto&, auto&) {
        mayFail();
        GetChunksResponse response;
        localserver::PutAsset(*response.add_chunks(), Term::descriptor()->full_name(), "a", "");
        return response;
    });
    content.SetFault(path, localserver::Fault::NotFound);
    Login();
    Expect("!");
    // The first retry is due after one second. It fails too, and the test then allows two seconds
    // for the next.
    clock.Advance(1s);
    Expect("!");
    fails = false;
    clock.Advance(2s);
    Expect("a= .");

    fails = true;
    // Now the index request fails, not the chunk request. The retry after a second receives the
    // same index, whose chunk is already in memory.
    manager->ForceRefresh();
    Expect("!");
    fails = false;
    clock.Advance(1s);
    Expect("a= .");
}

TEST_F(AssetManagerTest, KeepsTheIndexCurrentWhileLoggedIn) {
    std::atomic<int> fetches = 0;
    auto& watch = *index.add_watches();
    watch.set_name("player.level");
    watch.set_op(zek::assets::conditions::common::COMPARISON_OP_GTE);
    watch.set_value(5);
    // The reader's chunk becomes valid only from 60 to 90, so the login at 0 delivers an empty
    // list.
    auto& condition = *index.add_condition_valid_time_windows();
    condition.set_condition_hash("soon");
    auto& window = *condition.add_valid_windows();
    *window.mutable_start() = base::ToTimestamp(At(60));
    *window.mutable_end() = base::ToTimestamp(At(90));
    index.mutable_chunk_lists(0)->mutable_chunks(0)->set_condition_hash("soon");
    Handle<GetAssetsRequest, GetAssetsResponse>("GetAssets", [&](const auto&, auto&) {
        ++fetches;
        return index;
    });
    Login();
    // Both values satisfy "at least 5", so the result of the watch doesn't change and nothing is
    // fetched. The first case below would otherwise count a fetch.
    manager->NotifyValueChanged("player.level", 5, 6);
    Expect(".");

    auto& notifications = root->MustGetManagerOfType<NotificationsManager>();
    notifications.OnLogin().Get();
    const auto push = [&] {
        // The subscription has to exist before the push, or the notification could arrive
        // unobserved and the wait would never end.
        const auto arrived =
            base::FirstAsync(notifications.ObserveNotification<NamespaceChangedNotification>());
        pushes.Push(NamespaceChangedNotification());
        arrived.Get();
    };
    struct Case {
        const char* name;
        std::function<void()> trigger;
        const char* seen;
        int fetches;
    };
    // The cases run in this order on one clock, which goes from 0 to 60, then to 90, then an hour
    // further. A window that opens or closes needs no fetch, because the index already describes
    // it. The other changes need a new index.
    const Case cases[] = {
        {"a time window opens", [&] { clock.Advance(60s); }, "a=1 b=2 .", 0},
        {"a value crosses the threshold of a watch",
         [&] { manager->NotifyValueChanged("player.level", 4, 5); }, "a=1 b=2 .", 1},
        {"the server sends a push", push, "a=1 b=2 .", 1},
        {"a manager requests a refresh", [&] { manager->ForceRefresh(); }, "a=1 b=2 .", 1},
        {"the time window closes", [&] { clock.Advance(30s); }, ".", 0},
        {"the index expires", [&] { clock.Advance(1h); }, ".", 1},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        c.trigger();
        Expect(c.seen);
        // Resets the counter, so each case sees only its own fetches.
        EXPECT_EQ(fetches.exchange(0), c.fetches);
    }

    // The index had expired before it arrived, but it is still used for ten seconds.
    clock.Advance(9s);
    for (int i = 0; i < 3; ++i) Frame();
    EXPECT_EQ(seen, "");
    clock.Advance(1s);
    Expect(".");

    manager->OnLogout().Get();
    // After the logout the same triggers must start no work, which is why the root has to be idle.
    for (const Case& c : cases) c.trigger();
    for (int i = 0; i < 3; ++i) Frame();
    EXPECT_TRUE(root->IsIdle());
}

TEST_F(AssetManagerTest, DropsAReplyThatComesAfterTheLogout) {
    const base::Subject<std::function<void()>> calls;
    // Buffers the held calls from the beginning, so the test can wait for one without missing it.
    AsyncItemBuffer held(calls);
    Handle<GetAssetsRequest, GetAssetsResponse>("GetAssets",
                                                [&](const auto&, localserver::Call& call) {
                                                    calls.OnNext(call.Hold());
                                                    return index;
                                                });
    const auto login = manager->OnLogin();
    // Returns once the server has received the request, so the logout really happens while the
    // reply is outstanding.
    const auto release = held.PullNextAsync().Get();
    manager->OnLogout().Get();
    release();
    // The login ends without an exception although its reply was dropped.
    login.Get();
    EXPECT_EQ(seen, "");
}

}  // namespace
}  // namespace platform
