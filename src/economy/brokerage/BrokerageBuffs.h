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

/// Buffs that change the quantities of entries while they are active. The client only shows them;
/// the server applies them.
namespace economy {

using BrokerageOp = zek::assets::brokerage::common::buffs::Op;

/// Whether buffs change what is shown, and for which operation.
struct BrokerBuffPresentationConfig {
    bool ApplyBrokerageBuffs = true;
    std::optional<BrokerageOp> BrokerageOperationForBuffs = BrokerageOp::OP_GIVE;
};

/// An active buff with the id that it is aimed at.
struct BrokerageBuffWithTarget {
    zek::assets::brokerage::common::buffs::BrokerageBuff Buff;
    std::string Target;

    bool Applies(std::optional<BrokerageOp> toOperation, const IBrokerageEntry& entry) const;

    /// "*" stands for any text, "?" for one character. A star that meets a star is that character.
    static bool MatchesGlob(std::string_view pattern, std::string_view value);
};

using BrokerageBuffList = std::vector<BrokerageBuffWithTarget>;

/// The buffs of the set that apply to exchanges now.
BrokerageBuffList BrokerageBuffsOf(const platform::ActiveBuffs& buffs);

/// The entry's quantity with the buffs that apply: each adds an amount, or a share of what there
/// was before all buffs.
double BuffedQuantity(double quantity, const BrokerageBuffList& buffs,
                      const BrokerBuffPresentationConfig& config, const IBrokerageEntry& entry);

/// Gives the curves of templates their values.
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

/// Presents entries that activate a container of buffs by the first template of it that is known.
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
