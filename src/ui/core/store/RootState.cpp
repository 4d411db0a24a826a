/*
 * Implements the parts of the state that need more than default values: identifying queued
 * transactions, keying in-world entities and filling in the app's version at the start.
 */
#include "ui/core/store/RootState.h"

#include "base/Guid.h"
#include "engine/device/Device.h"

namespace ui {

// The Id is a new GUID without its dashes, and the time of queuing is that of construction, so
// create the object when it is queued.
PendingFightTransaction::PendingFightTransaction(std::string extractName, std::string fightType,
                                                 TransactionPtr transaction)
    : Id(base::ReplaceAll(base::NewGuid(), "-", "")),
      ExtractName(std::move(extractName)),
      FightType(std::move(fightType)),
      Transaction(std::move(transaction)),
      QueuedAtUtc(base::Clock::Now()) {}

const platform::EntityAdapter<uint32_t, EntityData>& PlayerEntities::InWorldAdapter() {
    // Created on the first call, so the global initializers in RootSelectors.cpp can use it
    // regardless of the order in which source files are initialized.
    static const auto adapter = platform::EntityAdapter<uint32_t, EntityData>::Create(
        [](const EntityData& entity) { return entity.EntityID; });
    return adapter;
}

std::shared_ptr<const RootState> RootState::InitialState() {
    // Still mutable here; the conversion to a pointer to const on return ends that.
    const auto state = std::make_shared<RootState>();
    state->AppVersion = engine::Device::Current().AppVersion;
    return state;
}

}  // namespace ui
