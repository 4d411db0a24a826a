#pragma once

namespace localserver {

class Server;

/// Redeems promo codes, once per player. A code gives the config list "promocode/<code in lower
/// case>".
class PromoCodeService {
public:
    explicit PromoCodeService(Server& server);
};

}  // namespace localserver
