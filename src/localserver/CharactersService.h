#pragma once

namespace localserver {

class Server;

/// Which heroes the players have. An entry of the type "chr" gives one of the template that is its
/// id; for a hero whom the player has already comes the list "duplicate-hero" instead.
class CharactersService {
public:
    explicit CharactersService(Server& server);
};

}  // namespace localserver
