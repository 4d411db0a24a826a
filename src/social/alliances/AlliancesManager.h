#pragma once

#include <memory>
#include <string>

#include "platform/core/Manager.h"
#include "platform/core/Root.h"
#include "social/alliances/AllianceLoginManager.h"
#include "social/services/alliances/game/v1/alliances.client.h"

namespace social {

/// Gives the player's alliance a platform client of its own, whose managers handle the alliance's
/// data just as the player's managers handle the player's data. Main thread only.
class AlliancesManager : public platform::Manager,
                         public platform::LoginCallbacks,
                         public platform::IUpdateable {
public:
    /// The key in `Config::CustomData` for additional managers of the alliance's client. The value
    /// has the type of `Config::ManagerTypes`.
    static constexpr const char* CustomDataAllianceManagersKey = "alliance_managers";

    explicit AlliancesManager(platform::Root& root);
    void Init() override;
    base::Task<> Shut() override;
    base::Task<> OnLogin() override;
    base::Task<> OnLogout() override;
    void Update() override;

    /// The player is a member of the new alliance when the task completes.
    base::Task<> CreateAlliance(std::string name, std::string tag, std::string description);
    platform::Root& AlliancesRoot() const { return *_alliancesRoot; }

private:
    using Token = AllianceLoginManager::Token;

    AllianceLoginManager& AllianceLogin() const {
        return _alliancesRoot->MustGetManagerOfType<AllianceLoginManager>();
    }
    base::Task<> OnLoginAlliance(Token token);
    base::Task<Token> GetAllianceToken();

    const services::alliances::game::v1::AlliancesServiceClient _client;
    std::shared_ptr<platform::Root> _alliancesRoot;
    int _login = 0;  ///< changes with each login and logout
};

}  // namespace social
