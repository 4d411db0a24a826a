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

/// One line of a cost, a reward or an exchange. `Type` is the short code of the feature that owns
/// the goods; `ID` identifies the goods within that feature.
class IBrokerageEntry : public platform::WithPresentablesContainer {
public:
    using Curve = zek::assets::curves::common::Curve;
    using ExtraData = zek::assets::brokerage::common::ExtraData;
    using Extras = google::protobuf::RepeatedPtrField<ExtraData>;

    virtual const std::string& Type() const = 0;
    virtual const std::string& ID() const = 0;
    virtual double Q() const = 0;
    /// The quantity as text, as it is sent to the server.
    virtual std::string Quantity() const = 0;
    /// The quantity as a function of a value that the parameter provider supplies, or null if the
    /// entry has no such curve.
    virtual const Curve* QCurve() const = 0;
    virtual const std::string& ParameterProvider() const = 0;
    virtual const Extras& BrokerageExtras() const = 0;

    bool IsTake() const { return Q() < 0; }

    // The `TryGet` functions return nullopt if there is no extra of that name, or if the first one
    // holds another type of value. The `Get` functions throw an `ArgumentError` instead.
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

/// A cost or a reward: an ordered list of entries.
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

/// An entry from the config data.
class BrokerageEntryAsset : public IBrokerageEntry {
public:
    using Message = zek::assets::brokerage::common::BrokerageEntryAsset;

    explicit BrokerageEntryAsset(std::shared_ptr<const Message> message)
        : _message(std::move(message)) {}

    const std::string& Type() const override;
    const std::string& ID() const override;
    /// If the quantity text isn't a number, returns the curve's value at 0, or 0 without a curve.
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

/// A list from the config data. To use a list within a larger message and keep that message alive:
///
///     BrokerageListAsset({mission, &mission->start_costs()})
class BrokerageListAsset : public BrokerageList {
public:
    using Message = zek::assets::brokerage::common::BrokerageListAsset;

    explicit BrokerageListAsset(std::shared_ptr<const Message> message);
    const Message& Asset() const { return *_message; }

private:
    const std::shared_ptr<const Message> _message;
};

/// Returns the entry with its quantity multiplied. The result has no quantity curve.
BrokerageEntryPtr Mult(BrokerageEntryPtr entry, double multiplier);
BrokerageListPtr Mult(const BrokerageList& list, double multiplier);

/// Formats a quantity as precisely as the server reads it, with a decimal point in every locale.
/// Whole numbers have all their digits, others at most 15 significant ones.
std::string QuantityText(double quantity);

// These truncate toward zero and clamp to the range of the result; NaN becomes 0.
int32_t WholeQuantity(double quantity);
int64_t WholeQuantity64(double quantity);

/// Writes a list as a single string of JSON, which the server and the client use in the ids of
/// entries.
std::string ToMinifiedJSON(const BrokerageList& list);
/// Reads types, ids and quantities only. Returns null if `text` isn't such a list.
BrokerageListPtr FromMinifiedJSON(const std::string& text);

}  // namespace economy

namespace zek::assets::brokerage::common {

BrokerageEntryAsset NewBrokerageEntry(const std::string& type, const std::string& id, double q);
/// Copies the curve only if it is constant.
BrokerageEntryAsset NewBrokerageEntry(const std::string& type, const std::string& id,
                                      const std::string& q, const curves::common::Curve* curve);

}  // namespace zek::assets::brokerage::common
