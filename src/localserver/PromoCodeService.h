#pragma once

namespace localserver {

class Server;

/// Redeems codes: the lists "promocode/<code in lower case>" of the config data, once for each
/// player.
class PromoCodeService {
public:
    explicit PromoCodeService(Server& server);
};

}  // namespace localserver
