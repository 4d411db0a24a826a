#pragma once

#include <filesystem>

namespace localserver {

class Server;

/// Serves the list of the game's languages, which the packing tool has written.
class LocalizationService {
public:
    LocalizationService(Server& server, const std::filesystem::path& folder);
};

}  // namespace localserver
