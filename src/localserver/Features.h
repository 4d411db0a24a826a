#pragma once

#include <filesystem>

namespace localserver {

class ContentServer;
class Server;

/// Adds all features that the complete game needs. Tests add only the ones that they use. `folder`
/// is the packing tool's output for the server; it may be empty.
void AddFeatures(Server& server, ContentServer& content, const std::filesystem::path& folder);

}  // namespace localserver
