/*
 * Loads the chunks that contain assets and parses the assets for observers. ObserveChunks notes
 * the wanted ids in `_requestedChunks`. LoadChunks takes a batch of ids, publishes the chunks
 * already in memory and passes the rest to FetchChunks, which tries the cache, then the chunk's
 * URL, then the service. What arrives goes through Publish into `_loaded` and the `_chunks`
 * subject, from which ObserveChunks picks its own. `_lock` guards the request and failure lists,
 * the cache pointer and the login state.
 */
#include "base/Clock.h"
#include "base/Crypto.h"
#include "base/Operators.h"
#include "base/Text.h"
#include "base/Unhandled.h"
#include "base/WorkerPool.h"
#include "platform/core/Root.h"
#include "platform/data/AssetManager.h"
#include "platform/data/ProcessedChunk.h"
#include "platform/data/ProcessedDataset.h"
#include "platform/login/LoginManager.h"

namespace platform {

namespace {

/// Returns null if the bytes are damaged.
std::shared_ptr<ProcessedChunk> ParseChunk(const std::string& id, const std::string& bytes) {
    zek::assets::data::common::Chunk chunk;
    if (!chunk.ParseFromString(bytes)) return nullptr;
    return std::make_shared<ProcessedChunk>(id, std::move(chunk));
}

/// Returns the data to store in the cache: the chunk followed by its digest, in a field that
/// parsers of chunks ignore. The digest is needed because a damaged file may still parse as a chunk
/// with different contents.
std::string WithDigest(std::string bytes) {
    constexpr std::string_view kField = "\x7a\x20";  // number 15, 32 bytes
    // Has to be computed before the append, which changes `bytes` in place.
    const std::string digest = base::Sha256(bytes);
    // append returns an lvalue reference, so without the move the whole chunk would be copied.
    return std::move(bytes.append(kField).append(digest));
}

/// Returns nullopt if the data differs from what was stored.
std::optional<std::string> WithoutDigest(const std::string& stored) {
    // Two bytes for the tag and length plus 32 for the digest. Of 134 stored bytes, the first 100
    // are the chunk.
    constexpr size_t kLength = 34;
    // Keeps the subtraction below from wrapping around.
    if (stored.size() < kLength) return std::nullopt;
    std::string bytes = stored.substr(0, stored.size() - kLength);
    return WithDigest(bytes) == stored ? std::optional(std::move(bytes)) : std::nullopt;
}

}  // namespace

// The prototype belongs to the factory and lives as long as the program, so a plain pointer
// suffices. The factory returns null for a type that isn't compiled into the program, and
// ParseAssets treats that like an unregistered type.
void AssetManager::AddType(const google::protobuf::Descriptor& type) {
    _parsers.Set(type.full_name(),
                 google::protobuf::MessageFactory::generated_factory()->GetPrototype(&type));
}

// Registers only the top-level messages of the file. A nested message needs its own call to
// AddType.
void AssetManager::AddTypes(const google::protobuf::FileDescriptor& file) {
    for (int i = 0; i < file.message_type_count(); ++i) AddType(*file.message_type(i));
}

// Each new dataset replaces the previous chunk subscription, so results for an outdated dataset
// stop. The callbacks hold only a weak reference, so an observer doesn't keep the manager alive.
base::Observable<AssetManager::Assets> AssetManager::ObserveAssets(std::string system,
                                                                   AssetIds assetIds) {
    const auto ids = std::make_shared<const AssetIds>(std::move(assetIds));
    return _dataset.WhereNotNull().SelectSwitch(
        [weak = Weak(), system = std::move(system), ids](const DatasetPtr& dataset) {
            const auto self = weak.lock();
            if (!self) return base::Observable<Assets>();
            // `data` refers into the dataset, so the callback also captures `dataset` to keep it
            // alive.
            return self->ObserveChunks(*ids).Select(
                [weak, ids, dataset, &data = dataset->GetSystem(system)](const ChunksById& chunks) {
                    const auto self = weak.lock();
                    return self ? self->ParseAssets(*ids, chunks, data) : Assets();
                });
        });
}

/// Publishes the chunks of these assets once all have loaded, and again whenever one of them is
/// republished.
base::Observable<AssetManager::ChunksById> AssetManager::ObserveChunks(const AssetIds& assetIds) {
    ChunksById wanted;
    std::vector<std::string> chunkIds;
    const std::string* last = nullptr;
    for (const AssetId& id : assetIds) {
        // Comparing addresses is just a shortcut for neighbours that share one string. Equal ids
        // in different strings are caught by try_emplace.
        if (&id.ChunkId() == last || id.ChunkId().empty()) continue;
        last = &id.ChunkId();
        if (wanted.try_emplace(*last).second) chunkIds.push_back(*last);
    }
    // Without chunks to wait for, nothing would ever be published below, so the empty result is
    // delivered at once.
    if (wanted.empty()) return base::Return(wanted);

    return base::Create<ChunksById>([weak = Weak(), wanted,
                                     chunkIds](const base::Observer<ChunksById>& observer) {
        const auto self = weak.lock();
        if (!self) return base::Subscription();
        // Subscribes before requesting, since a chunk published in between would be missed. Each
        // subscriber has its own `chunks` and `missing`.
        auto subscription = self->_chunks.Subscribe(
            [observer, chunks = wanted, missing = wanted.size()](const Chunks& published) mutable {
                bool concerned = false;
                for (const ChunkPtr& chunk : published) {
                    const auto found = chunks.find(chunk->ChunkId);
                    if (found == chunks.end()) continue;
                    // Only the first arrival of a chunk counts. With two wanted chunks, `missing`
                    // goes from 2 to 1 to 0. A republished chunk just replaces its entry.
                    if (!found->second) --missing;
                    found->second = chunk;
                    concerned = true;
                }
                // Placed after the loop so that a batch with several wanted chunks causes one
                // notification, not several.
                if (concerned && missing == 0) observer.OnNext(chunks);
            });

        const std::lock_guard lock(self->_lock);
        auto& requested = self->_requestedChunks;
        for (const std::string& id : chunkIds) {
            // Several observers of one chunk share a single request.
            if (std::ranges::find(requested, id) == requested.end()) requested.push_back(id);
        }
        return subscription;
    });
}

// Keeps the order of the ids and leaves out assets that can't be provided, so the result may be
// shorter than `assetIds`.
AssetManager::Assets AssetManager::ParseAssets(const AssetIds& assetIds, const ChunksById& chunks,
                                               const ProcessedSystem& system) const {
    Assets assets;
    assets.reserve(assetIds.size());
    // Consecutive ids usually share their type and chunk, and then also the same string objects.
    const std::string* typeId = nullptr;
    const std::string* chunkId = nullptr;
    const google::protobuf::Message* parser = nullptr;
    ProcessedChunk* chunk = nullptr;
    AssetMetadata metadata;
    for (const AssetId& id : assetIds) {
        if (&id.TypeId() != typeId) {
            typeId = &id.TypeId();
            parser = _parsers.Find(*typeId).value_or(nullptr);
            // Logged once per run of ids with the same type, not for every asset.
            if (!parser) {
                Logger().Logf(LogLevel::Error, "Failed to find message parser for type {0}",
                              *typeId);
            }
        }
        if (&id.ChunkId() != chunkId) {
            chunkId = &id.ChunkId();
            const auto found = chunks.find(*chunkId);
            chunk = found == chunks.end() ? nullptr : found->second.get();
            const auto described = system.ChunksToMetadata.find(*chunkId);
            metadata =
                described == system.ChunksToMetadata.end() ? AssetMetadata() : described->second;
        }
        // `chunk` is also null for an id without a chunk, since ObserveChunks doesn't request
        // those.
        if (!parser || !chunk) continue;
        try {
            if (auto value = chunk->LoadAsset(id, *parser)) {
                assets.push_back({id, std::move(value), metadata});
            }
        } catch (const base::FormatError& error) {
            Logger().Logf(LogLevel::Error, "skipping an asset of chunk {0}: {1}", *chunkId, error);
        }
    }
    return assets;
}

// Chunks that couldn't be loaded end up in `_failedChunks`, and the error is passed on to the
// caller.
base::Task<> AssetManager::LoadChunks(std::vector<std::string> batch) {
    const auto hold = Hold();
    Chunks known;
    std::vector<std::string> missing;
    for (const std::string& id : batch) {
        if (auto chunk = _loaded.Find(id)) {
            // Chunks in memory are published again, because a new observer listens to `_chunks`
            // and doesn't look into `_loaded`.
            known.push_back(*std::move(chunk));
        } else {
            missing.push_back(id);
        }
    }
    // Comes before the lock, because observers may subscribe to further chunks, which takes
    // `_lock` in ObserveChunks.
    Publish(known);
    int logouts;
    {
        const std::lock_guard lock(_lock);
        // If nobody is logged in, stop here: the next login publishes the index, and all observers
        // request their chunks again.
        if (missing.empty() || !_isLoggedIn) co_return;
        logouts = _logouts;
    }
    try {
        co_await FetchChunks(missing);
    } catch (...) {
        const std::lock_guard lock(_lock);
        // A logout during the fetch makes its failure irrelevant, so it is neither reported nor
        // retried, even if there has been a new login since.
        if (_logouts != logouts) co_return;
        // Part of the batch may have arrived before the error. If A was downloaded and the service
        // failed for B, only B is noted.
        std::ranges::copy_if(missing, std::back_inserter(_failedChunks),
                             [this](const std::string& id) { return !_loaded.Contains(id); });
        throw;
    }
}

base::Task<> AssetManager::FetchChunks(std::vector<std::string> chunkIds) {
    std::shared_ptr<ICache> cache;
    {
        const std::lock_guard lock(_lock);
        if (!_chunkCache) {
            // There may be no login manager, in which case the cache gets no key from it.
            const auto* const login = Root().GetManagerOfType<LoginManager>();
            try {
                _chunkCache = Root().Config().CacheFactory->CreateCache(
                    "chunks", login ? login->CacheEncryptionKey() : "");
            } catch (const std::exception& error) {
                Logger().Logf(LogLevel::Error, "Chunks aren't cached: {0}", error);
                // A cache that can't be opened only costs speed. Storing a substitute also avoids
                // a new attempt while it is set.
                _chunkCache = std::make_shared<NullCache>();
            }
        }
        cache = _chunkCache;
    }
    std::vector<std::string> fromService;
    std::vector<std::string> downloaded;
    std::vector<base::Task<ChunkPtr>> downloads;
    for (const std::string& id : chunkIds) {
        if (const auto url = _chunkURLs.Find(id)) {
            // `downloaded` and `downloads` grow together, so index i means the same chunk in both
            // and in the results. Chunks without a URL go straight to the service and skip the
            // cache.
            downloaded.push_back(id);
            downloads.push_back(DownloadChunk(cache, id, *url));
        } else {
            fromService.push_back(id);
        }
    }
    Chunks chunks = co_await base::WhenAll(downloads);
    // Has to run before the nulls are erased, which shifts the indices. If B of A, B, C failed, B
    // is added to `fromService` and A and C remain.
    for (size_t i = 0; i < chunks.size(); ++i) {
        if (!chunks[i]) fromService.push_back(downloaded[i]);
    }
    std::erase(chunks, nullptr);
    // Published before the service is asked, so these chunks neither wait for that call nor get
    // lost if it fails.
    Publish(chunks);
    if (fromService.empty()) co_return;

    Logger().Logf(LogLevel::Info, "fetching chunks {0} from service",
                  base::Join(fromService, ", "));
    zek::services::data::game::v1::GetChunksRequest request;
    request.mutable_chunk_i_ds()->Add(fromService.begin(), fromService.end());
    CallOptions options;
    // Large chunks may take long on a slow connection.
    options.Deadline = base::Clock::Uptime() + std::chrono::minutes(2);
    auto reply = co_await _client.GetChunks(std::move(request), std::move(options));
    // Replies are matched to ids by position, so a surplus chunk would have no id and the loop
    // would read past the end of `fromService`.
    if (reply.chunks_size() > static_cast<int>(fromService.size())) {
        throw base::FormatError("the server sent more chunks than it was asked for");
    }
    chunks.clear();
    for (int i = 0; i < reply.chunks_size(); ++i) {
        chunks.push_back(
            std::make_shared<ProcessedChunk>(fromService[i], std::move(*reply.mutable_chunks(i))));
    }
    // Precedes the check for missing chunks so that those that came are used. If two of three
    // arrive, both are published and LoadChunks notes only the third as failed.
    Publish(chunks);
    if (chunks.size() < fromService.size()) {
        throw base::FormatError("the server sent fewer chunks than it was asked for");
    }
}

/// Returns null if neither the cache nor the URL provides the chunk.
base::Task<AssetManager::ChunkPtr> AssetManager::DownloadChunk(std::shared_ptr<ICache> cache,
                                                               std::string chunkId,
                                                               std::string url) {
    const auto hold = Hold();
    const auto downloader = Root().Config().Downloader;
    // Moves the hashing and parsing off the calling thread.
    co_await base::SwitchToWorker();
    try {
        if (const auto stored = co_await cache->Get(chunkId)) {
            const auto bytes = WithoutDigest(*stored);
            if (auto chunk = bytes ? ParseChunk(chunkId, *bytes) : nullptr) {
                Logger().Logf(LogLevel::Info, "got chunk {0} from cache", chunkId);
                co_return chunk;
            }
            // Removes the entry first, so that it doesn't linger if the download fails as well.
            // The exception then leads to the shared warning and on to the download.
            co_await cache->Delete(chunkId);
            throw base::FormatError("the checksum doesn't match");
        }
    } catch (const std::exception& error) {
        Logger().Logf(LogLevel::Warn, "failed to read chunk {0} from cache: {1}; will download",
                      chunkId, error);
    }

    Logger().Logf(LogLevel::Info, "fetching chunk {0} from url {1}", chunkId, url);
    std::string bytes;
    try {
        bytes = co_await downloader->Download(url);
    } catch (const std::exception& error) {
        Logger().Logf(LogLevel::Warn,
                      "failed to download chunk {0} from url {1}: {2}; falling back to service",
                      chunkId, url, error);
        co_return nullptr;
    }
    // Parsing comes before caching, so a file that doesn't parse isn't stored and the next run
    // downloads it again.
    auto chunk = ParseChunk(chunkId, bytes);
    if (!chunk) {
        Logger().Logf(LogLevel::Warn, "failed to parse chunk {0}: {1}; falling back to service",
                      chunkId, "the bytes aren't a chunk");
        co_return nullptr;
    }
    try {
        co_await cache->Set(chunkId, WithDigest(std::move(bytes)));
    } catch (const std::exception& error) {
        Logger().Logf(LogLevel::Warn, "failed to cache chunk {0}: {1}", chunkId, error);
    }
    co_return chunk;
}

void AssetManager::Publish(const Chunks& chunks) {
    if (chunks.empty()) return;
    // Done before the observers are notified, so that a request they trigger already finds the
    // chunk. An entry that exists is kept.
    for (const ChunkPtr& chunk : chunks) _loaded.TryAdd(chunk->ChunkId, chunk);
    try {
        _chunks.OnNext(chunks);
    } catch (...) {
        base::ReportUnhandled(std::current_exception(), "an observer of config data");
    }
}

}  // namespace platform
