/*
 * Turns discounts and marketing presentables into label texts and shows them as badges and
 * subtitle strips on offers. The static functions of MarketingLabelData build the data, and
 * MarketingLabel::SetData then writes it. Looks are chosen by style classes: each setter maps an
 * enum value to its class and hands the whole map to SwapInClassList. The setters for type and
 * size are also declared as attributes.
 */
#include "screens/store/OfferLabels.h"

#include "base/CompositeFormat.h"
#include "trov/assets/trovpresentables/client/trovpresentables.pb.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/core/strings/StoreStrings.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {

using namespace trov::assets::trovpresentables::client;

// Splits the discount into a title and, for two of the types, a subtitle. A value of 20 gives
// "20%" with the text Off or More, a value of 3 gives "x3" for TIMES_X, and any other type gives
// "-20%" for 20. No type is set here, so the label keeps the struct's default, POPULAR.
MarketingLabelData MarketingLabelData::FromDiscount(const DiscountPresentable& discount) {
    const std::string value = std::to_string(discount.value());
    switch (discount.discount()) {
        case DISCOUNT_TYPE_OFF:
            return {value + "%", StoreStrings::Off};
        case DISCOUNT_TYPE_MORE:
            return {value + "%", StoreStrings::More};
        case DISCOUNT_TYPE_TIMES_X:
            return {"x" + value};
        default:
            return {"-" + value + "%"};
    }
}

MarketingLabelData MarketingLabelData::FromPresentable(const MarketingDataPresentable& marketing) {
    static const std::map<int, MarketingLabelType> types = {
        {MARKETING_LABEL_TYPE_POPULAR, MarketingLabelType::POPULAR},
        {MARKETING_LABEL_TYPE_BESTVALUE, MarketingLabelType::BESTVALUE},
        {MARKETING_LABEL_TYPE_FREE, MarketingLabelType::FREE}};
    const auto type = types.find(marketing.label_type());
    // A label type that isn't in the map becomes GENERIC.
    return {marketing.title().translated(), marketing.subtitle().translated(),
            type == types.end() ? MarketingLabelType::GENERIC : type->second};
}

MarketingLabelData MarketingLabelData::FreeLabelData() {
    return {CommonStrings::Free, "", MarketingLabelType::FREE};
}

void MarketingLabel::SetData(const MarketingLabelData& data) {
    // The size isn't part of the data, so it stays as SetSize or the "label-size" attribute left
    // it.
    SetLabelType(data.Type);
    WriteText(*this, "marketing-label__title", data.Title);
    WriteText(*this, "marketing-label__sub-title", data.Subtitle);
}

void MarketingLabel::SetLabelType(Type type) {
    // Holds a class for each value of the enum. A new value needs an entry here as well.
    static const std::map<Type, std::string> classes = {
        {Type::POPULAR, "marketing-label--popular"},
        {Type::BESTVALUE, "marketing-label--best-value"},
        {Type::FREE, "marketing-label--free"},
        {Type::GENERIC, "marketing-label--generic"}};
    SwapInClassList(*this, type, classes);
}

void MarketingLabel::SetSize(Size size) {
    static const std::map<Size, std::string> classes = {{Size::Large, "marketing-label--large"},
                                                        {Size::Small, "marketing-label--small"}};
    SwapInClassList(*this, size, classes);
}

void MarketingLabel::DeclareAttributes(toolkit::Attributes& attributes) const {
    TrovVisualElement::DeclareAttributes(attributes);
    attributes.Add("label-type", &MarketingLabel::SetLabelType);
    attributes.Add("label-size", &MarketingLabel::SetSize);
}

void OfferSubtitleLabel::SetType(SubtitleType type) {
    static const std::map<SubtitleType, std::string> classes = {
        {SubtitleType::Featured, "subtitle--featured"},
        {SubtitleType::Special, "subtitle--special"},
        {SubtitleType::Costume, "subtitle--costume"}};
    SwapInClassList(*this, type, classes);
}

void OfferSubtitleLabel::SetLabel(const std::string& text) {
    // Hides the element itself, not just its label, so an offer without a subtitle shows no empty
    // strip.
    SetVisible(this, !text.empty());
    WriteText(*this, "offer-subtitle-label", text);
}

void OfferSubtitleLabel::DeclareAttributes(toolkit::Attributes& attributes) const {
    TrovVisualElement::DeclareAttributes(attributes);
    attributes.Add("offer-subtitle-type", &OfferSubtitleLabel::SetType);
}

}  // namespace ui
