#pragma once

#include <google/protobuf/message.h>

#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "base/UtcTime.h"
#include "zek/assets/data/common/chunker.pb.h"
#include "zek/services/data/game/v1/assets.pb.h"

namespace localserver {

class ContentServer;
class Server;
class World;

/// Adds an asset to a chunk, replacing the asset with the same type and id.
void PutAsset(zek::assets::data::common::Chunk& chunk, const std::string& typeId,
              const std::string& id, const std::string& bytes);

/// Stores the config data and serves it to clients. There is one chunk for each system, named after
/// the client's manager that reads it. The server's features look up their definitions here, too.
/// Systems whose names begin with "server-" are never sent to clients. Thread-safe.
class AssetsService {
public:
    using GetAssetsResponse = zek::services::data::game::v1::GetAssetsResponse;
    static constexpr base::Ticks Break = std::chrono::hours(1);

    /// Clients download the chunks from `content`. If it is null, this service sends them itself.
    explicit AssetsService(Server& server, ContentServer* content = nullptr);

    void Put(const std::string& system, const std::string& id,
             const google::protobuf::Message& asset);
    /// Loads all files "<system>.chunk" in the folder, and their translations from its subfolders,
    /// which are named after languages. The data in "<system>@53h.chunk" is temporary: it is added
    /// to that system until the current period of 53 hours ends. It returns after a `Break`, or
    /// with the next start of the server, until the period that is current then ends.
    void Load(const std::filesystem::path& folder);

    /// Returns the definition with this type and id from any system, or null. If `language` is
    /// given, its texts are translated where a translation exists.
    template <class Asset>
    std::shared_ptr<const Asset> Find(const std::string& id, const std::string& language = {}) {
        return std::static_pointer_cast<const Asset>(Find(Asset::default_instance(), id, language));
    }
    /// Returns all definitions of this type by id.
    template <class Asset>
    std::map<std::string, std::shared_ptr<const Asset>> All(const std::string& language = {}) {
        std::map<std::string, std::shared_ptr<const Asset>> all;
        for (const std::string& id : Ids(Asset::default_instance())) {
            all[id] = Find<Asset>(id, language);
        }
        return all;
    }

    /// Changes the definition in every language.
    template <class Asset>
    void Change(const std::string& id, const std::function<void(Asset&)>& change) {
        Change(Asset::default_instance(), id,
               [&change](google::protobuf::Message& asset) { change(static_cast<Asset&>(asset)); });
    }

    /// Schedules a change of the definitions. `change` is called on the first lookup at or after
    /// `time`, before any definition is read. The clients' index expires at that time.
    void ChangeAt(base::UtcTime time, std::function<void()> change);

    /// Returns when the asset expires, or none if it is permanent.
    template <class Asset>
    std::optional<base::UtcTime> EndOf(const std::string& id) {
        return EndOf(Asset::default_instance(), id);
    }

    /// Returns the index of the config data that a client using this language should have now. The
    /// id of a chunk changes with its content.
    GetAssetsResponse Index(const std::string& language = {});
    /// Makes the chunks of all languages available. Clients that got their index from an earlier
    /// server may still need them. Call it once all definitions have been changed.
    void PublishAll();

private:
    using MessagePtr = std::shared_ptr<const google::protobuf::Message>;
    /// Adds a system. If its name contains a period, schedules its return.
    void Add(const std::string& name, const zek::assets::data::common::Chunk& chunk);
    void ForgetWhatIsOver();
    /// Runs the scheduled changes that are due. Call it without holding `_lock`, because the
    /// changes call this service.
    void ChangeWhatIsDue();
    MessagePtr Find(const google::protobuf::Message& type, const std::string& id,
                    const std::string& language);
    void Change(const google::protobuf::Message& type, const std::string& id,
                const std::function<void(google::protobuf::Message&)>& change);
    std::optional<base::UtcTime> EndOf(const google::protobuf::Message& type,
                                       const std::string& id);
    std::vector<std::string> Ids(const google::protobuf::Message& type);
    /// Returns the system's data in this language, or the original if there is no translation.
    const zek::assets::data::common::Chunk& ChunkIn(const std::string& language,
                                                    const std::string& system) const;

    const Server& _server;
    const World& _world;
    ContentServer* const _content;
    std::mutex _lock;
    std::map<std::string, zek::assets::data::common::Chunk> _systems;
    std::map<std::string, base::UtcTime> _ends;  ///< when temporary systems expire
    std::multimap<base::UtcTime, std::function<void()>> _changes;
    /// Translated chunks by language and system.
    std::map<std::pair<std::string, std::string>, zek::assets::data::common::Chunk> _translated;
    std::map<std::string, zek::assets::data::common::Chunk> _indexed;  ///< by chunk id
    /// Parsed definitions by type, id and language; null if there is none.
    std::map<std::tuple<std::string, std::string, std::string>, MessagePtr> _read;
};

}  // namespace localserver
