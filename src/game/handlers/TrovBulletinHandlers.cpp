#include "engagement/bulletins/BulletinManager.h"
#include "engine/device/Log.h"
#include "game/client/ZEK.h"
#include "game/handlers/HandlerFamilies.h"
#include "game/operators/UIMessageOperator.h"
#include "platform/core/Root.h"
#include "ui/core/messages/EconomyMessages.h"

namespace game {
namespace {

using engagement::BulletinManager;

/// Claims the mails one after the other and shows the rewards of each. Stops at the first error.
base::Task<> OnClaim(ui::TrovClaimBulletinMessage message) {
    const auto root = ZEK::Instance().Root();
    for (const std::string& id : message.BulletinIDs) {
        const auto given =
            co_await root->MustGetManagerOfType<BulletinManager>().ClaimBulletins({id});
        co_await UIMessageOperator::Process(ui::TrovTransactionLedgerMessage(given));
    }
}

/// Errors aren't shown to the player, because the mails simply stay unread.
base::Task<> OnMarkAsRead(ui::TrovMarkAsReadBulletinMessage message) {
    const auto root = ZEK::Instance().Root();
    const auto read =
        root->MustGetManagerOfType<BulletinManager>().SetReadBulletins(message.BulletinIDs);
    co_await read.Ended();
    if (read.Error()) engine::Log::Exception(read.Error(), "Marking mails as read");
}

base::Task<> OnDelete(ui::TrovDeleteBulletinMessage message) {
    const auto root = ZEK::Instance().Root();
    co_await root->MustGetManagerOfType<BulletinManager>().DeleteBulletins(message.BulletinIDs);
}

}  // namespace

void TrovBulletinHandlers(Operator& registry) {
    registry.On<ui::TrovClaimBulletinMessage>(OnClaim);
    registry.On<ui::TrovMarkAsReadBulletinMessage>(OnMarkAsRead, {.BesideQueue = true});
    registry.On<ui::TrovDeleteBulletinMessage>(OnDelete);
}

}  // namespace game
