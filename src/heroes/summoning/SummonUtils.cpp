/*
 * Splits the result of a summoning transaction into one `SummonPull` for each hero received. The
 * granted lines are first indexed by parent; then each hero's line collects its descendants, which
 * are sorted into special moves, dupe currencies and tokens. Type codes identify heroes and
 * special moves, while the managers are needed to recognize the other two.
 */
#include "heroes/summoning/SummonUtils.h"

#include "economy/inventory/InventoryManager.h"
#include "heroes/summoning/SummoningManager.h"
#include "platform/core/Root.h"
#include "trov/assets/characters/common/presentables/standard.pb.h"
#include "zek/services/brokerage/common/brokerage.pb.h"

namespace heroes::SummonUtils {

namespace {

using economy::InventoryManager;
using trov::assets::characters::common::presentables::SpecialMoveTokenPresentable;

SummonPull BuildPull(const economy::LedgerResultPtr& hero,
                     const economy::ChildrenByParent& childrenByParent,
                     const InventoryManager& inventory, const SummoningManager& summoning) {
    SummonPull pull{.CharacterEntry = hero};
    // Extras that are absent count as false or 0, so a pull without surge values reports no
    // change.
    pull.IsDupe = hero->TryGetExtraAsBool("dupe").value_or(false);
    pull.OldOverSurge = economy::WholeQuantity(hero->TryGetExtraAsNumber("prevOsg").value_or(0));
    pull.NewOverSurge = economy::WholeQuantity(hero->TryGetExtraAsNumber("newOsg").value_or(0));
    for (const auto& line : CollectDescendantLedgers(childrenByParent, *hero)) {
        // The first match wins, so a line lands in one list at most. Lines that match nothing are
        // left out.
        if (line->Type() == "smal") {
            pull.AssignedSpecialMoves.push_back(line);
        } else if (summoning.TryGetDupeCurrency(*line)) {
            pull.DupeCurrencies.push_back(line);
        } else if (const auto item = inventory.GetItem(*line);
                   item && item->TryGetPresentable<SpecialMoveTokenPresentable>()) {
            pull.SpecialMoveTokens.push_back(line);
        }
    }
    return pull;
}

}  // namespace

std::vector<SummonPull> ExtractCharacterPulls(platform::Root& root,
                                              const economy::ExchangeResultPtr& transaction) {
    const auto* const inventory = root.GetManagerOfType<InventoryManager>();
    const auto* const summoning = root.GetManagerOfType<SummoningManager>();
    // A missing manager gives the same empty result as a null transaction.
    if (!transaction || !inventory || !summoning) return {};
    constexpr auto give = zek::services::brokerage::common::OP_GIVE;
    // Built once and shared by all pulls, from granted lines only.
    const auto childrenByParent = BuildChildrenByParentMap(*transaction, give);
    std::vector<SummonPull> pulls;
    for (const auto& line : transaction->TransactionEntries()) {
        // The operation is checked as well, because a hero's line may also stand for something
        // other than a grant.
        if (line->Line().op() == give && line->Type() == "chr") {
            pulls.push_back(BuildPull(line, childrenByParent, *inventory, *summoning));
        }
    }
    return pulls;
}

}  // namespace heroes::SummonUtils
