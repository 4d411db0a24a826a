/*
 * Implements entries and lists backed by config messages, entries with a multiplied quantity, and
 * the conversions of quantities to text and whole numbers. Entries of a list share ownership of
 * its message, so they may outlive the list. Multiplying wraps an entry instead of copying it: the
 * wrapper computes its own quantity and passes type, id, parameter provider and extras through.
 * The getters for extras build on one search by key, where the `Get` variants turn a missing
 * result into an exception.
 */
#include "economy/brokerage/BrokerageEntry.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "base/CompositeFormat.h"
#include "base/Exception.h"
#include "base/Text.h"
#include "platform/assets/Curves.h"
#include "zek/assets/brokerage/common/brokerage.pb.h"

namespace economy {

using google::protobuf::Value;

namespace {

// Shared by the three `Get` functions, so they fail with the same message, which names the field.
template <class T>
T Found(std::optional<T> value, std::string_view field) {
    if (value) return *std::move(value);
    throw base::ArgumentError("'" + std::string(field) + "' does not exist in extras.");
}

// Computes the product on each read, so wrappers can be nested: 10 multiplied by 2 and then by 3
// reads as 60. The base entry must not be null, as the constructor dereferences it.
class MultBrokerageEntry : public IBrokerageEntry {
public:
    MultBrokerageEntry(BrokerageEntryPtr entry, double multiplier)
        : _base(std::move(entry)), _multiplier(multiplier) {
        // Takes over the presentables of the base entry here, which is why
        // `PresentablesContainerFrom` has none to offer.
        AddPresentables(*_base);
    }

    const std::string& Type() const override { return _base->Type(); }
    const std::string& ID() const override { return _base->ID(); }
    double Q() const override { return _base->Q() * _multiplier; }
    // Formatted from the product, not from the text of the base entry, so "2.50" times 1 becomes
    // "2.5".
    std::string Quantity() const override { return QuantityText(Q()); }
    // The curve of the base entry would yield quantities without the multiplier.
    const Curve* QCurve() const override { return nullptr; }
    const std::string& ParameterProvider() const override { return _base->ParameterProvider(); }
    const Extras& BrokerageExtras() const override { return _base->BrokerageExtras(); }

protected:
    const PresentablesContainer* PresentablesContainerFrom() const override { return nullptr; }

private:
    const BrokerageEntryPtr _base;
    const double _multiplier;
};

}  // namespace

// Stops at the first extra with the key, even if a later one holds the type that the caller wants.
// The pointer refers into the entry's own extras.
const IBrokerageEntry::ExtraData* IBrokerageEntry::FindExtra(std::string_view field) const {
    for (const ExtraData& extra : BrokerageExtras()) {
        if (extra.key() == field) return &extra;
    }
    return nullptr;
}

std::optional<bool> IBrokerageEntry::TryGetExtraAsBool(std::string_view field) const {
    const ExtraData* const extra = FindExtra(field);
    // On a value of another kind, the protobuf accessor would return its default, and a text would
    // read as false.
    if (!extra || extra->value().kind_case() != Value::kBoolValue) return std::nullopt;
    return extra->value().bool_value();
}

std::optional<double> IBrokerageEntry::TryGetExtraAsNumber(std::string_view field) const {
    const ExtraData* const extra = FindExtra(field);
    if (!extra || extra->value().kind_case() != Value::kNumberValue) return std::nullopt;
    return extra->value().number_value();
}

std::optional<std::string> IBrokerageEntry::TryGetExtraAsString(std::string_view field) const {
    const ExtraData* const extra = FindExtra(field);
    if (!extra || extra->value().kind_case() != Value::kStringValue) return std::nullopt;
    return extra->value().string_value();
}

bool IBrokerageEntry::GetExtraAsBool(std::string_view field) const {
    return Found(TryGetExtraAsBool(field), field);
}
double IBrokerageEntry::GetExtraAsNumber(std::string_view field) const {
    return Found(TryGetExtraAsNumber(field), field);
}
std::string IBrokerageEntry::GetExtraAsString(std::string_view field) const {
    return Found(TryGetExtraAsString(field), field);
}

const std::string& BrokerageEntryAsset::Type() const { return _message->type(); }
const std::string& BrokerageEntryAsset::ID() const { return _message->i_d(); }
// Returns the text as configured, with any surrounding spaces, even where `Q` ignores it in favour
// of the curve.
std::string BrokerageEntryAsset::Quantity() const { return _message->quantity(); }
const std::string& BrokerageEntryAsset::ParameterProvider() const {
    return _message->parameter_provider();
}
const IBrokerageEntry::Extras& BrokerageEntryAsset::BrokerageExtras() const {
    return _message->extras();
}

double BrokerageEntryAsset::Q() const {
    const auto quantity = base::ParseNumber<double>(base::Trim(_message->quantity()));
    // Also turns down "nan" and numbers that aren't finite, which would otherwise spread through
    // later calculations. They fall back to the curve like any unreadable text.
    if (quantity && std::isfinite(*quantity)) return *quantity;
    return QCurve() ? Calculate(*QCurve(), 0) : 0;
}

const IBrokerageEntry::Curve* BrokerageEntryAsset::QCurve() const {
    // An unset message field reads as a default object in protobuf. Without the check, `Q` would
    // evaluate an empty curve instead of returning 0.
    return _message->has_quantity_curve() ? &_message->quantity_curve() : nullptr;
}

const IBrokerageEntry::PresentablesContainer* BrokerageEntryAsset::PresentablesContainerFrom()
    const {
    return _message->has_presentables() ? &_message->presentables() : nullptr;
}

BrokerageListAsset::BrokerageListAsset(std::shared_ptr<const Message> message)
    : _message(std::move(message)) {
    for (const auto& entry : _message->entries()) {
        // This `shared_ptr` points to the single entry but shares ownership of the whole list
        // message. It has to use `_message`, since the parameter has been moved from.
        _entries.push_back(std::make_shared<const BrokerageEntryAsset>(
            std::shared_ptr<const BrokerageEntryAsset::Message>(_message, &entry)));
    }
}

BrokerageEntryPtr Mult(BrokerageEntryPtr entry, double multiplier) {
    return std::make_shared<const MultBrokerageEntry>(std::move(entry), multiplier);
}

// Leaves `list` untouched and returns a plain list of wrappers in the same order.
BrokerageListPtr Mult(const BrokerageList& list, double multiplier) {
    std::vector<BrokerageEntryPtr> entries;
    for (const auto& entry : list.BrokerageEntries()) entries.push_back(Mult(entry, multiplier));
    return std::make_shared<const BrokerageList>(std::move(entries));
}

std::string QuantityText(double quantity) {
    constexpr double kExact = 1ll << 53;  // doubles represent all whole numbers up to here exactly
    // The limit also keeps the cast to `int64_t` in range. NaN and infinity fail the test and go
    // to the general format, as does 1e20, while -0.0 passes and becomes "0".
    const bool whole = quantity == std::trunc(quantity) && std::abs(quantity) <= kExact;
    return whole ? std::to_string(static_cast<int64_t>(quantity))
                 : base::FormatOne(quantity, "G15");
}

int32_t WholeQuantity(double quantity) {
    using Limits = std::numeric_limits<int32_t>;
    // NaN would pass through `clamp` unchanged, and casting it to an integer is undefined. The
    // clamp turns 1e10 into 2147483647, and the cast turns -2.9 into -2.
    if (std::isnan(quantity)) return 0;
    return static_cast<int32_t>(std::clamp<double>(quantity, Limits::min(), Limits::max()));
}

// Can't clamp like the 32-bit version: `INT64_MAX` has no exact double and rounds up to 2^63,
// which no longer fits the result. NaN fails both comparisons and is handled last.
int64_t WholeQuantity64(double quantity) {
    if (quantity >= 0x1p63) return INT64_MAX;
    if (quantity <= -0x1p63) return INT64_MIN;
    return std::isnan(quantity) ? 0 : static_cast<int64_t>(quantity);
}

}  // namespace economy

namespace zek::assets::brokerage::common {

// Stores the quantity twice, as text and as a constant curve of the same value.
BrokerageEntryAsset NewBrokerageEntry(const std::string& type, const std::string& id, double q) {
    const auto curve = curves::common::NewConstantCurve(q);
    return NewBrokerageEntry(type, id, economy::QuantityText(q), &curve);
}

BrokerageEntryAsset NewBrokerageEntry(const std::string& type, const std::string& id,
                                      const std::string& q, const curves::common::Curve* curve) {
    BrokerageEntryAsset entry;
    entry.set_type(type);
    entry.set_i_d(id);
    entry.set_quantity(q);
    // Tests whether there is a constant, not its value, so a constant 0 is stored too. A null or
    // varying curve leaves the field unset.
    if (const auto constant = curve ? IsConstant(*curve) : std::nullopt) {
        *entry.mutable_quantity_curve() = curves::common::NewConstantCurve(*constant);
    }
    return entry;
}

}  // namespace zek::assets::brokerage::common
