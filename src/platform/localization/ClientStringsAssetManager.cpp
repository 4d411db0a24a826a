#include "platform/localization/ClientStringsAssetManager.h"

#include "zek/assets/client_strings/common/client_strings.pb.h"

namespace platform {

void ClientStringsAssetManager::Init() {
    // Creates the manager. From now on, missing strings are reported as such.
    ClientStringsManager::Get();
    _banks.emplace(*this);
    _subscription = _banks->AllValues().Subscribe([](const auto& banks) {
        for (const auto& bank : banks) ClientStringsManager::Get().AddStringsFromBank(*bank);
    });
}

base::Task<> ClientStringsAssetManager::Shut() {
    _subscription.End();
    co_return;
}

}  // namespace platform
