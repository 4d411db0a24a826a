#pragma once

#include <filesystem>

namespace localserver {

class Server;

/// Tells which languages the game can be played in: those that the packing tool has found.
class LocalizationService {
public:
    LocalizationService(Server& server, const std::filesystem::path& folder);
};

}  // namespace localserver
