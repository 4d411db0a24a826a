#pragma once

#include <google/protobuf/message.h>

#include <filesystem>
#include <map>
#include <mutex>
#include <string>

#include "zek/assets/data/common/chunker.pb.h"
#include "zek/services/data/game/v1/assets.pb.h"

namespace localserver {

class ContentServer;
class Server;

/// Puts an asset into a chunk, in the place of one of the same type and id.
void PutAsset(zek::assets::data::common::Chunk& chunk, const std::string& typeId,
              const std::string& id, const std::string& bytes);

/// The config data: one chunk for each system, which is named after the manager that reads it. Any
/// thread.
class AssetsService {
public:
    using GetAssetsResponse = zek::services::data::game::v1::GetAssetsResponse;

    /// Clients download the chunks from `content`; without it the service gives them out itself.
    explicit AssetsService(Server& server, ContentServer* content = nullptr);

    void Put(const std::string& system, const std::string& id,
             const google::protobuf::Message& asset);
    /// Takes the files "<system>.chunk" of the folder.
    void Load(const std::filesystem::path& folder);

    /// What a client is to have now. A changed chunk has a new id.
    GetAssetsResponse Index();

private:
    const Server& _server;
    ContentServer* const _content;
    std::mutex _lock;
    std::map<std::string, zek::assets::data::common::Chunk> _systems;
    std::map<std::string, zek::assets::data::common::Chunk> _indexed;  ///< by their ids
};

}  // namespace localserver
