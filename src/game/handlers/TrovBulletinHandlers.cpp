#include "engagement/bulletins/BulletinManager.h"
#include "engine/device/Log.h"
#include "game/client/ZEK.h"
#include "game/handlers/HandlerFamilies.h"
#include "game/operators/UIMessageOperator.h"
#include "platform/core/Errors.h"
#include "platform/core/Root.h"
#include "ui/core/messages/EconomyMessages.h"

namespace game {
namespace {

using engagement::BulletinManager;

/// Claims the mails one after the other. Shows the rewards of all of them together, because the
/// player would otherwise have to close an overlay for each.
base::Task<> OnClaim(ui::TrovClaimBulletinMessage message) {
    const auto root = ZEK::Instance().Root();
    economy::ExchangeResultPtr claimed;
    std::vector<economy::LedgerResultPtr> rewards;
    std::exception_ptr error;
    for (const std::string& id : message.BulletinIDs) {
        try {
            claimed = co_await root->MustGetManagerOfType<BulletinManager>().ClaimBulletins({id});
            std::ranges::copy(claimed->TransactionEntries(), std::back_inserter(rewards));
        } catch (const platform::CustomException&) {
            // The rewards of this mail don't fit into the inventory, for example. Others may.
            error = std::current_exception();
        } catch (...) {
            error = std::current_exception();
            break;
        }
    }
    if (claimed) {
        co_await UIMessageOperator::Process(ui::TrovTransactionLedgerMessage(
            std::make_shared<const economy::ExchangeResult>(*claimed, std::move(rewards))));
    }
    if (error) std::rethrow_exception(error);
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
