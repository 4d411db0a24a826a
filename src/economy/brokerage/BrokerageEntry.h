#pragma once

#include <google/protobuf/repeated_field.h>

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/assets/Presentables.h"
#include "zek/assets/brokerage/common/brokerage.fwd.h"
#include "zek/assets/curves/common/curves.fwd.h"

namespace economy {

/// One line of a cost, a reward or an exchange, whatever stands behind it. The type is the short
/// code of the feature that owns the thing, the id tells which thing it is.
class IBrokerageEntry : public platform::WithPresentablesContainer {
public:
    using Curve = zek::assets::curves::common::Curve;
    using ExtraData = zek::assets::brokerage::common::ExtraData;
    using Extras = google::protobuf::RepeatedPtrField<ExtraData>;

    virtual const std::string& Type() const = 0;
    virtual const std::string& ID() const = 0;
    virtual double Q() const = 0;
    /// `Q` as it is sent to the server.
    virtual std::string Quantity() const = 0;
    /// The quantity by a value that the parameter provider knows; null where there is no such
    /// thing.
    virtual const Curve* QCurve() const = 0;
    virtual const std::string& ParameterProvider() const = 0;
    virtual const Extras& BrokerageExtras() const = 0;

    bool IsTake() const { return Q() < 0; }

    // None where the first extra of that name holds another kind of value, or there is none. The
    // `Get` forms throw an `ArgumentError` then.
    std::optional<bool> TryGetExtraAsBool(std::string_view field) const;
    std::optional<double> TryGetExtraAsNumber(std::string_view field) const;
    std::optional<std::string> TryGetExtraAsString(std::string_view field) const;
    bool GetExtraAsBool(std::string_view field) const;
    double GetExtraAsNumber(std::string_view field) const;
    std::string GetExtraAsString(std::string_view field) const;

private:
    const ExtraData* FindExtra(std::string_view field) const;
};

using BrokerageEntryPtr = std::shared_ptr<const IBrokerageEntry>;

/// A cost or a reward: entries in their order.
class BrokerageList {
public:
    explicit BrokerageList(std::vector<BrokerageEntryPtr> entries = {})
        : _entries(std::move(entries)) {}
    virtual ~BrokerageList() = default;

    const std::vector<BrokerageEntryPtr>& BrokerageEntries() const { return _entries; }

protected:
    std::vector<BrokerageEntryPtr> _entries;
};

using BrokerageListPtr = std::shared_ptr<const BrokerageList>;

/// An entry of config data.
class BrokerageEntryAsset : public IBrokerageEntry {
public:
    using Message = zek::assets::brokerage::common::BrokerageEntryAsset;

    explicit BrokerageEntryAsset(std::shared_ptr<const Message> message)
        : _message(std::move(message)) {}

    const std::string& Type() const override;
    const std::string& ID() const override;
    /// The curve at 0 where the text isn't a number.
    double Q() const override;
    std::string Quantity() const override;
    const Curve* QCurve() const override;
    const std::string& ParameterProvider() const override;
    const Extras& BrokerageExtras() const override;

protected:
    const PresentablesContainer* PresentablesContainerFrom() const override;

private:
    const std::shared_ptr<const Message> _message;
};

/// A list of config data. For one within a larger message, which it keeps alive:
///     BrokerageListAsset({mission, &mission->start_costs()})
class BrokerageListAsset : public BrokerageList {
public:
    using Message = zek::assets::brokerage::common::BrokerageListAsset;

    explicit BrokerageListAsset(std::shared_ptr<const Message> message);
    const Message& Asset() const { return *_message; }

private:
    const std::shared_ptr<const Message> _message;
};

/// The entry with its quantity multiplied, which no longer depends on a curve.
BrokerageEntryPtr Mult(BrokerageEntryPtr entry, double multiplier);
BrokerageListPtr Mult(const BrokerageList& list, double multiplier);

/// A quantity as exact as the server reads it, with a dot in every language: whole numbers with all
/// their digits, others with at most 15.
std::string QuantityText(double quantity);

// These truncate toward zero and stop at the ends of the range; NaN gives zero.
int32_t WholeQuantity(double quantity);
int64_t WholeQuantity64(double quantity);

/// A list within a single text, as the server and the client write it into the ids of entries.
std::string ToMinifiedJSON(const BrokerageList& list);
/// Types, ids and quantities only. Null for a text that isn't such a list.
BrokerageListPtr FromMinifiedJSON(const std::string& text);

}  // namespace economy

namespace zek::assets::brokerage::common {

BrokerageEntryAsset NewBrokerageEntry(const std::string& type, const std::string& id, double q);
/// Takes over the curve only if it is constant.
BrokerageEntryAsset NewBrokerageEntry(const std::string& type, const std::string& id,
                                      const std::string& q, const curves::common::Curve* curve);

}  // namespace zek::assets::brokerage::common
