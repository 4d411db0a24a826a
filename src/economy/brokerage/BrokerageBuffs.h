#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "economy/brokerage/BrokerageEntry.h"
#include "economy/brokerage/BrokeragePresentation.h"
#include "platform/buffs/BuffProvider.h"
#include "zek/assets/brokerage/common/buffs/buffs.pb.h"

namespace platform {
class ActiveBuffs;
class BuffsManager;
}  // namespace platform

/// Brokerage buffs change the quantities of entries while they are active. The client only displays
/// their effect; the server applies them.
namespace economy {

using BrokerageOp = zek::assets::brokerage::common::buffs::Op;

/// Controls whether buffs change the displayed quantities, and for which operation.
struct BrokerBuffPresentationConfig {
    bool ApplyBrokerageBuffs = true;
    std::optional<BrokerageOp> BrokerageOperationForBuffs = BrokerageOp::OP_GIVE;
};

/// An active buff and the id of its target.
struct BrokerageBuffWithTarget {
    zek::assets::brokerage::common::buffs::BrokerageBuff Buff;
    std::string Target;

    bool Applies(std::optional<BrokerageOp> toOperation, const IBrokerageEntry& entry) const;

    /// Matches `*` with any text and `?` with any single character. A `*` in the pattern that meets
    /// a `*` in the value matches only that character.
    static bool MatchesGlob(std::string_view pattern, std::string_view value);
};

using BrokerageBuffList = std::vector<BrokerageBuffWithTarget>;

/// Returns the brokerage buffs among the active buffs.
BrokerageBuffList BrokerageBuffsOf(const platform::ActiveBuffs& buffs);

/// Returns the quantity after all buffs that apply to the entry. Each buff adds either an amount or
/// a share of the unbuffed quantity.
double BuffedQuantity(double quantity, const BrokerageBuffList& buffs,
                      const BrokerBuffPresentationConfig& config, const IBrokerageEntry& entry);

/// Evaluates the value curves of buff templates.
class BrokerageBrokerBuffProvider
    : public platform::BuffProvider<zek::assets::brokerage::common::buffs::BrokerageBuff> {
public:
    static constexpr const char* ProviderType = "brokerage:broker";

protected:
    zek::assets::brokerage::common::buffs::BrokerageBuff Resolve(
        const platform::BuffTemplateResolutionContext& context,
        const zek::assets::brokerage::common::buffs::BrokerageBuff& data,
        std::vector<std::exception_ptr>& errors) const override;
};

/// Presents an entry that activates a container of buffs as the container's first known template.
class ActiveBuffsPresentation : public IBrokeragePresentationProvider {
public:
    static constexpr const char* BrokerType = "ab";

    ActiveBuffsPresentation(const platform::BuffsManager& buffs,
                            std::shared_ptr<const StandardPresentationEntry> missing)
        : _buffs(buffs), _missing(std::move(missing)) {}

    base::Task<std::optional<PresentationEntries>> TryGetPresentationEntry(
        BrokerageEntryPtr entry, double quantity) override;

private:
    const platform::BuffsManager& _buffs;
    const std::shared_ptr<const StandardPresentationEntry> _missing;
};

}  // namespace economy
