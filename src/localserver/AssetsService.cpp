/*
 * Keeps config data as chunks by system name, answers lookups from them and builds the index from
 * which clients learn what to download. Chunks come in through Load and Put; Find parses single
 * assets out of them and caches the result, so whatever changes a chunk also clears that cache.
 * Temporary systems are dropped once their end has passed and come back through scheduled changes,
 * which run at the start of a lookup. One mutex guards all of this and isn't recursive, so methods
 * that lock it must not be called while it is held.
 */
#include "localserver/AssetsService.h"

#include <algorithm>
#include <set>

#include "base/Crypto.h"
#include "base/Encoding.h"
#include "base/Files.h"
#include "localserver/BrokerageService.h"
#include "localserver/ContentServer.h"
#include "localserver/Server.h"
#include "localserver/World.h"
#include "localserver/players.pb.h"
#include "zek/services/data/game/v1/assets.methods.h"

namespace localserver {

using namespace zek::assets::data::common;
using namespace zek::services::data::game::v1;

// The bytes are appended and the entry is pointed at them. With 10 bytes of data, putting 4 more
// gives offset 10, size 4 and 14 bytes in total. Replaced bytes stay in the data without an entry,
// so the offsets of the other assets remain valid.
void PutAsset(Chunk& chunk, const std::string& typeId, const std::string& id,
              const std::string& bytes) {
    TOCEntries* group = nullptr;
    for (auto& known : *chunk.mutable_t_o_c()) {
        if (known.type_i_d() == typeId) group = &known;
    }
    if (!group) {
        group = chunk.add_t_o_c();
        group->set_type_i_d(typeId);
    }
    TOCEntry* entry = nullptr;
    for (auto& known : *group->mutable_entries()) {
        if (known.asset_i_d() == id) entry = &known;
    }
    if (!entry) {
        entry = group->add_entries();
        entry->set_asset_i_d(id);
    }
    // The offset is the size before the append, so this has to come first.
    entry->set_offset(static_cast<int32_t>(chunk.data().size()));
    entry->set_size(static_cast<int32_t>(bytes.size()));
    chunk.mutable_data()->append(bytes);
}

AssetsService::AssetsService(Server& server, ContentServer* content)
    : _server(server), _world(server.Get<World>()), _content(content) {
    server.Handle(
        AssetsServiceMethods::GetAssets, [this, &server](const GetAssetsRequest&, Call& call) {
            // A call without a player has no account to take a language from.
            if (call.PlayerId.empty()) return Index();
            return Index(server.Players.Run(
                call.PlayerId, [](Player& player) { return player.State<Account>().language(); }));
        });
    server.Handle(AssetsServiceMethods::GetChunks, [this](const GetChunksRequest& request, Call&) {
        const std::lock_guard lock(_lock);
        GetChunksResponse response;
        for (const std::string& id : request.chunk_i_ds()) {
            // Only chunks that Index has listed before can be fetched here. One unknown id fails
            // the whole request.
            const auto found = _indexed.find(id);
            if (found == _indexed.end()) throw Error(grpc::NOT_FOUND, "no chunk " + id);
            *response.add_chunks() = found->second;
        }
        return response;
    });
}

void AssetsService::Put(const std::string& system, const std::string& id,
                        const google::protobuf::Message& asset) {
    const std::lock_guard lock(_lock);
    PutAsset(_systems[system], asset.GetTypeName(), id, asset.SerializeAsString());
    // ChunkIn prefers a translation to the original, so an old translation of this system would
    // hide the new asset.
    std::erase_if(_translated, [&](const auto& entry) { return entry.first.second == system; });
    // The cache remembers failed lookups as well. Without this, an asset that was looked up before
    // it was put would stay missing.
    _read.clear();
}

void AssetsService::Load(const std::filesystem::path& folder) {
    const std::filesystem::recursive_directory_iterator files(folder);
    for (auto file = begin(files); file != end(files); ++file) {
        const std::filesystem::path& path = file->path();
        if (path.extension() != ".chunk") continue;
        Chunk chunk;
        if (!chunk.ParseFromString(base::ReadFile(path))) {
            throw base::FormatError(path.string() + " isn't a chunk");
        }
        // Files directly in the folder are systems. "de-DE/localize.chunk" is one level deeper and
        // is stored under the key {"de-DE", "localize"}.
        if (file.depth() == 0) {
            Add(path.stem(), chunk);
        } else {
            // Locked only in this branch, because Add takes the lock itself.
            const std::lock_guard lock(_lock);
            _translated[{path.parent_path().filename(), path.stem()}] = std::move(chunk);
            _read.clear();
        }
    }
}

void AssetsService::Add(const std::string& name, const Chunk& chunk) {
    std::optional<base::UtcTime> end;
    // For "localize@2h" the span is 2 hours, and the end is the turn that the world reports for
    // this span plus those 2 hours.
    if (const size_t at = name.find('@'); at != name.npos) {
        const base::Ticks span = ParseSpan(name.substr(at + 1));
        end = _world.TurnOf(span) + span;
        // Running Add again computes the next end and schedules the return after that, so the
        // cycle goes on. The name and chunk are captured by value because the references may be
        // gone by then. This precedes the lock, which ChangeAt takes itself.
        ChangeAt(*end + Break, [this, name, chunk] { Add(name, chunk); });
    }
    const std::lock_guard lock(_lock);
    if (end) _ends[name] = *end;
    _systems[name] = chunk;
    _read.clear();
}

// Call it with the lock held and with a system that exists; at() throws for others.
const Chunk& AssetsService::ChunkIn(const std::string& language, const std::string& system) const {
    const auto translated = _translated.find({language, system});
    return translated == _translated.end() ? _systems.at(system) : translated->second;
}

// Call it with the lock held. A system is over at its end time exactly, not just after it. Its
// entry in _ends stays until Add overwrites it, so a name in _ends needn't be in _systems.
void AssetsService::ForgetWhatIsOver() {
    const auto over = std::erase_if(_systems, [this](const auto& system) {
        const auto end = _ends.find(system.first);
        return end != _ends.end() && end->second <= _server.Now();
    });
    if (over) _read.clear();
}

// Several changes may share a time; the multimap runs them in the order in which they were added.
void AssetsService::ChangeAt(base::UtcTime time, std::function<void()> change) {
    const std::lock_guard lock(_lock);
    _changes.emplace(time, std::move(change));
}

// Each round locks anew and looks at the earliest change, since a change may schedule others. The
// change is extracted before it runs, so it runs once, and the lock is released because changes
// such as Add take it.
void AssetsService::ChangeWhatIsDue() {
    for (;;) {
        std::unique_lock lock(_lock);
        if (_changes.empty() || _server.Now() < _changes.begin()->first) return;
        const auto due = _changes.extract(_changes.begin());
        lock.unlock();
        due.mapped()();
    }
}

/// Returns null if the chunk doesn't contain the asset.
static std::shared_ptr<google::protobuf::Message> Read(const Chunk& chunk,
                                                       const google::protobuf::Message& type,
                                                       const std::string& id) {
    for (const TOCEntries& group : chunk.t_o_c()) {
        if (group.type_i_d() != type.GetTypeName()) continue;
        for (const TOCEntry& entry : group.entries()) {
            if (entry.asset_i_d() != id) continue;
            // New() creates an empty message of the same type as the prototype, which is why the
            // templates in the header can cast the result statically.
            std::shared_ptr<google::protobuf::Message> asset(type.New());
            ParseInto(*asset, chunk.data().substr(entry.offset(), entry.size()));
            return asset;
        }
    }
    return nullptr;
}

AssetsService::MessagePtr AssetsService::Find(const google::protobuf::Message& type,
                                              const std::string& id, const std::string& language) {
    ChangeWhatIsDue();
    const std::lock_guard lock(_lock);
    ForgetWhatIsOver();
    // This inserts null first. If no system has the asset, the null stays and answers the next
    // lookup without a search.
    const auto [known, isNew] = _read.try_emplace({type.GetTypeName(), id, language});
    if (!isNew) return known->second;
    // Systems are searched by name and the first match wins. "localize" sorts before
    // "localize@2h", so the permanent asset is found if both contain the same id.
    for (const auto& [system, original] : _systems) {
        if (auto asset = Read(ChunkIn(language, system), type, id)) return known->second = asset;
    }
    return nullptr;
}

// `change` runs with the lock held and must not call this service. It is called once for each
// chunk that contains the asset, because each translation has its own copy.
void AssetsService::Change(const google::protobuf::Message& type, const std::string& id,
                           const std::function<void(google::protobuf::Message&)>& change) {
    const std::lock_guard lock(_lock);
    const auto changeIn = [&](Chunk& chunk) {
        const auto asset = Read(chunk, type, id);
        if (!asset) return;
        change(*asset);
        PutAsset(chunk, type.GetTypeName(), id, asset->SerializeAsString());
    };
    for (auto& [system, chunk] : _systems) changeIn(chunk);
    for (auto& [language, chunk] : _translated) changeIn(chunk);
    _read.clear();
}

std::vector<std::string> AssetsService::Ids(const google::protobuf::Message& type) {
    ChangeWhatIsDue();
    const std::lock_guard lock(_lock);
    std::vector<std::string> ids;
    // An id that is in two systems is listed twice; the map in All merges them.
    for (const auto& [system, chunk] : _systems) {
        for (const TOCEntries& group : chunk.t_o_c()) {
            if (group.type_i_d() != type.GetTypeName()) continue;
            for (const TOCEntry& entry : group.entries()) ids.push_back(entry.asset_i_d());
        }
    }
    return ids;
}

std::optional<base::UtcTime> AssetsService::EndOf(const google::protobuf::Message& type,
                                                  const std::string& id) {
    const std::lock_guard lock(_lock);
    for (const auto& [system, end] : _ends) {
        const auto chunk = _systems.find(system);
        // Skips systems that are currently on their break.
        if (chunk == _systems.end()) continue;
        for (const TOCEntries& group : chunk->second.t_o_c()) {
            if (group.type_i_d() != type.GetTypeName()) continue;
            const auto& entries = group.entries();
            if (std::ranges::find(entries, id, &TOCEntry::asset_i_d) != entries.end()) return end;
        }
    }
    return std::nullopt;
}

GetAssetsResponse AssetsService::Index(const std::string& language) {
    ChangeWhatIsDue();
    const std::lock_guard lock(_lock);
    ForgetWhatIsOver();
    GetAssetsResponse index;
    std::string ids;
    for (const auto& [system, original] : _systems) {
        if (system.starts_with("server-")) continue;
        const Chunk& chunk = ChunkIn(language, system);
        const std::string bytes = chunk.SerializeAsString();
        // "localize@2h" and "localize" both give "localize", so they share a chunk list.
        const std::string owner = system.substr(0, system.find('@'));
        const std::string id = owner + "-" + base::ToHex(base::Sha256(bytes)).substr(0, 16);
        ids += id;
        // A system's temporary chunk is listed next to its permanent one.
        auto& lists = *index.mutable_chunk_lists();
        const auto known = std::ranges::find(lists, owner, &ChunkList::system);
        ChunkList& list = known == lists.end() ? *lists.Add() : *known;
        list.set_system(owner);
        ChunkRef& ref = *list.add_chunks();
        // The chunk refers to its time window by using its own id as the condition hash. The fixed
        // early start leaves only the end to matter.
        if (const auto end = _ends.find(system); end != _ends.end()) {
            ref.set_condition_hash(id);
            auto& condition = *index.add_condition_valid_time_windows();
            condition.set_condition_hash(id);
            auto& window = *condition.add_valid_windows();
            *window.mutable_start() = base::ToTimestamp(base::UtcTime::FromDate(2000, 1, 1));
            *window.mutable_end() = base::ToTimestamp(end->second);
        }
        ref.set_chunk_i_d(id);
        ref.set_chunk_size(static_cast<int32_t>(bytes.size()));
        for (const TOCEntries& group : chunk.t_o_c()) {
            AssetList& assets = *ref.add_assets();
            assets.set_type_i_d(group.type_i_d());
            for (const TOCEntry& entry : group.entries()) {
                assets.add_asset_i_ds(entry.asset_i_d());
            }
        }
        if (_content) {
            const std::string path = "/config/" + id + ".chunk";
            _content->Put(path, bytes);
            ref.set_chunk_url(_content->Url(path));
        }
        // Entries are never removed, so clients with an older index can still fetch its chunks.
        _indexed[id] = chunk;
    }
    // Hashing the chunk ids in order gives the dataset a new id as soon as one chunk differs.
    index.set_dataset_i_d(base::ToHex(base::Sha256(ids)).substr(0, 16));
    base::UtcTime expiry = _server.Now() + std::chrono::hours(1);
    // With a change due in 20 minutes, the index expires in 20 minutes instead of an hour.
    if (!_changes.empty()) expiry = std::min(expiry, _changes.begin()->first);
    *index.mutable_expires_at() = base::ToTimestamp(expiry);
    return index;
}

void AssetsService::PublishAll() {
    std::set<std::string> languages{""};
    {
        // The block releases the lock before Index is called, which takes it itself.
        const std::lock_guard lock(_lock);
        for (const auto& [key, chunk] : _translated) languages.insert(key.first);
    }
    for (const std::string& language : languages) Index(language);
}

}  // namespace localserver
