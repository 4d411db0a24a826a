/*
 * Works out what active brokerage buffs do to the quantities shown for entries. BrokerageBuffsOf
 * picks these buffs and their targets from all active ones, and BuffedQuantity adds up those whose
 * filter accepts the entry, as decided by Applies with the help of MatchesValidIDs and
 * MatchesGlob. Two further classes plug into the platform: one evaluates the curves in buff
 * templates, the other builds the presentation of entries that activate a container of buffs.
 */
#include "economy/brokerage/BrokerageBuffs.h"

#include <algorithm>

#include "platform/assets/Fixed.h"
#include "platform/buffs/Buffs.h"
#include "platform/buffs/BuffsManager.h"

namespace economy {

using zek::assets::brokerage::common::buffs::BROKERAGE_BUFF_IDS_MATCH_STRATEGY_EXACT;
using zek::assets::brokerage::common::buffs::BROKERAGE_BUFF_IDS_MATCH_STRATEGY_GLOB;
using zek::assets::brokerage::common::buffs::BROKERAGE_BUFF_VALUE_TYPE_ADDITIVE;
using zek::assets::brokerage::common::buffs::BROKERAGE_BUFF_VALUE_TYPE_MULTIPLICATIVE;
using zek::assets::brokerage::common::buffs::BrokerageBuff;
using zek::assets::brokerage::common::buffs::BrokerageBuffFilter;
using zek::assets::brokerage::common::buffs::BrokerageBuffIDsFilter;

namespace {

bool MatchesValidIDs(const BrokerageBuffIDsFilter& filter, const std::string& id) {
    const bool isGlob = filter.match_strategy() == BROKERAGE_BUFF_IDS_MATCH_STRATEGY_GLOB;
    // Strategies numbered above EXACT, other than GLOB, match nothing; the remaining ones compare
    // for equality.
    if (!isGlob && filter.match_strategy() > BROKERAGE_BUFF_IDS_MATCH_STRATEGY_EXACT) return false;
    return std::ranges::any_of(filter.i_ds(), [&](const std::string& valid) {
        return isGlob ? BrokerageBuffWithTarget::MatchesGlob(valid, id) : valid == id;
    });
}

}  // namespace

// Walks both texts once and goes back only to the latest star, so it needs no recursion. For "a*c"
// and "abcc" the star first takes nothing, then "b", then "bc", after which the last "c" matches
// the end of the pattern.
bool BrokerageBuffWithTarget::MatchesGlob(std::string_view pattern, std::string_view value) {
    size_t p = 0, v = 0;
    size_t star = std::string_view::npos, retry = 0;
    while (v < value.size()) {
        if (p < pattern.size() && (pattern[p] == value[v] || pattern[p] == '?')) {
            ++p;
            ++v;
        } else if (p < pattern.size() && pattern[p] == '*') {
            // Lets the star match nothing at first and remembers where to resume if that fails.
            star = p++;
            retry = v;
        } else if (star != std::string_view::npos) {
            // A mismatch after a star: the star takes one more character and the rest of the
            // pattern is tried again from there.
            p = star + 1;
            v = ++retry;
        } else {
            return false;
        }
    }
    // The value is used up, so what remains of the pattern may only be stars: "ab*" matches "ab",
    // but "abc" does not.
    return pattern.find_first_not_of('*', p) == std::string_view::npos;
}

// All parts of the filter must accept the entry; a part that is not set accepts everything.
bool BrokerageBuffWithTarget::Applies(std::optional<BrokerageOp> toOperation,
                                      const IBrokerageEntry& entry) const {
    const BrokerageBuffFilter& filter = Buff.filter();
    const auto contains = [](const auto& list, const auto& item) {
        return std::ranges::find(list, item) != list.end();
    };
    // Without an operation, a buff that lists operations does not apply.
    if (filter.ops_size() && !(toOperation && contains(filter.ops(), *toOperation))) return false;
    if (filter.types_size() && !contains(filter.types(), entry.Type())) return false;
    switch (filter.i_d_filter_case()) {
        case BrokerageBuffFilter::kBrokerIdMatchBuffTargetID:
            // If the flag is present but false, the target does not restrict the entry.
            if (filter.broker_id_match_buff_target_i_d() && entry.ID() != Target) return false;
            break;
        case BrokerageBuffFilter::kBrokerExtraMatchTargetID:
            if (entry.TryGetExtraAsString(filter.broker_extra_match_target_i_d().extra_key()) !=
                Target) {
                return false;
            }
            break;
        case BrokerageBuffFilter::kBrokerContextMatchTargetID:
            return false;  // only the server knows the context
        case BrokerageBuffFilter::I_D_FILTER_NOT_SET:
            break;
    }
    return !filter.valid_i_ds().i_ds_size() || MatchesValidIDs(filter.valid_i_ds(), entry.ID());
}

BrokerageBuffList BrokerageBuffsOf(const platform::ActiveBuffs& buffs) {
    BrokerageBuffList list;
    for (const auto& buff : buffs.All()) {
        // Buffs of other providers are skipped by type before their payload is unpacked.
        if (buff->buff_instance().buff_data().type() != BrokerageBrokerBuffProvider::ProviderType) {
            continue;
        }
        // A buff whose payload cannot be unpacked is left out, without an error.
        if (auto payload = zek::services::buffs::common::TryUnpack<BrokerageBuff>(*buff)) {
            list.push_back({std::move(*payload), buff->target_i_d()});
        }
    }
    return list;
}

double BuffedQuantity(double quantity, const BrokerageBuffList& buffs,
                      const BrokerBuffPresentationConfig& config, const IBrokerageEntry& entry) {
    // Returns the plain quantity, whatever buffs are active.
    if (!config.ApplyBrokerageBuffs) return quantity;
    double result = quantity;
    for (const BrokerageBuffWithTarget& buff : buffs) {
        if (!buff.Applies(config.BrokerageOperationForBuffs, entry)) continue;
        const double value = AsFloat(buff.Buff.fixed_value());
        if (buff.Buff.value_type() == BROKERAGE_BUFF_VALUE_TYPE_ADDITIVE) result += value;
        if (buff.Buff.value_type() == BROKERAGE_BUFF_VALUE_TYPE_MULTIPLICATIVE) {
            // Takes the share of the original quantity, not of the running result, so shares do
            // not compound and order does not matter: 100 with +10 and a share of 0.2 gives 130,
            // and two shares of 0.5 give 200, not 225. Other value types change nothing.
            result += quantity * value;
        }
    }
    return result;
}

BrokerageBuff BrokerageBrokerBuffProvider::Resolve(
    const platform::BuffTemplateResolutionContext& context, const BrokerageBuff& data,
    std::vector<std::exception_ptr>& errors) const {
    // The template data stays as it is; the curve is evaluated into a copy.
    BrokerageBuff resolved = data;
    platform::ResolveCurveValue(context, resolved);
    return resolved;
}

base::Task<std::optional<PresentationEntries>> ActiveBuffsPresentation::TryGetPresentationEntry(
    BrokerageEntryPtr entry, double quantity) {
    const auto containers = _buffs.ActivatableBuffTemplatesContainerMap().Value();
    // The entry's ID is the key of the container.
    const auto container = containers->find(entry->ID());
    if (container != containers->end()) {
        const auto templates =
            _buffs.GetBuffTemplatesForActivatableBuffTemplatesContainer(*container->second);
        if (!templates.empty()) {
            const auto& buff = *templates.front();
            const auto shown = std::make_shared<StandardPresentationEntry>(
                entry, Icon(buff), quantity, Name(buff), Description(buff));
            shown->AddPresentables(buff.presentables());
            co_return PresentationEntries{shown};
        }
    }
    // Reached both when the container is unknown and when it yields no templates. The caller still
    // gets an entry to show, not an empty optional.
    _buffs.Logger().Logf(
        platform::LogLevel::Warn,
        "ActiveBuffsPresentation: Could not find BuffTemplate for activatable template ID '{0}'",
        entry->ID());
    // _missing is shared by all calls, so the quantity and title are set on a copy.
    const auto missing = _missing->Copy();
    missing->Quantity = WholeQuantity(quantity);
    missing->Title = "ID_MISSING_BROKERAGE_PRESENTATION_MAPPING";
    co_return PresentationEntries{missing};
}

}  // namespace economy
