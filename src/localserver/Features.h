#pragma once

#include <filesystem>

namespace localserver {

class ContentServer;
class Server;

/// Adds every feature that the server plays for a whole game. A test adds only those that it needs.
/// `folder` is what the packing tool has made for the server; it may be empty.
void AddFeatures(Server& server, ContentServer& content, const std::filesystem::path& folder);

}  // namespace localserver
