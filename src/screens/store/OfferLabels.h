#pragma once

#include "trov/assets/trovpresentables/client/trovpresentables.fwd.h"
#include "ui/widgets/base/TrovVisualElement.h"

namespace ui {

enum class MarketingLabelType : int32_t { POPULAR, BESTVALUE, FREE, GENERIC };
ENUM_NAMES(MarketingLabelType, POPULAR, BESTVALUE, FREE, GENERIC)
enum class MarketingLabelSize : int32_t { Large, Small };
ENUM_NAMES(MarketingLabelSize, Large, Small)

/// A marketing claim for an offer, such as "popular" or a discount.
struct MarketingLabelData {
    std::string Title, Subtitle;
    MarketingLabelType Type = MarketingLabelType::POPULAR;

    static MarketingLabelData FromDiscount(
        const trov::assets::trovpresentables::client::DiscountPresentable& discount);
    static MarketingLabelData FromPresentable(
        const trov::assets::trovpresentables::client::MarketingDataPresentable& marketing);
    static MarketingLabelData FreeLabelData();
};

/// A badge on an offer that shows a `MarketingLabelData` in the labels "marketing-label__title" and
/// "marketing-label__sub-title".
class MarketingLabel : public TrovVisualElement {
public:
    using Type = MarketingLabelType;
    using Size = MarketingLabelSize;

    void SetData(const MarketingLabelData& data);
    void SetLabelType(Type type);
    void SetSize(Size size);

    void DeclareAttributes(toolkit::Attributes& attributes) const override;
};

enum class OfferSubtitleType : int32_t { Featured, Special, Costume };
ENUM_NAMES(OfferSubtitleType, Featured, Special, Costume)

/// A strip that names the kind of offer in the label "offer-subtitle-label".
class OfferSubtitleLabel : public TrovVisualElement {
public:
    using SubtitleType = OfferSubtitleType;

    void SetType(SubtitleType type);
    /// Hides the strip if `text` is empty.
    void SetLabel(const std::string& text);

    void DeclareAttributes(toolkit::Attributes& attributes) const override;
};

}  // namespace ui
