/*
 * Decides which texts, images and rarity a presentation entry is shown with, and applies them to
 * the two kinds of card content. The resolvers read the entry's presentables and fall back to its
 * own fields or to a default, accepting null entries throughout. Both elements redraw in one
 * callback when their entry changes; the rich one goes through the resolvers, while the standard
 * one reads the entry's icon directly.
 */
#include "ui/widgets/brokerage/BrokeragePresentations.h"

#include "base/Text.h"
#include "platform/assets/StandardPresentables.h"
#include "toolkit/controls/Label.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/base/TrovImage.h"
#include "zek/assets/brokerage/common/presentables/presentables.pb.h"
#include "zek/assets/presentables/common/presentables/standard.pb.h"

namespace ui {

using zek::assets::brokerage::common::presentables::BrokerageHighlightPresentable;
using zek::assets::presentables::common::presentables::NameDescriptionIconPresentable;
using zek::assets::presentables::common::presentables::RarityPresentable;

namespace BrokeragePresentationResolvers {
namespace {

/// Returns the presentable's text or, if that is blank, the entry's own.
template <class Read>
std::string Resolve(const Entry* entry, Read read, const std::string Entry::*own) {
    // Trimming serves just the test for blankness. A presentable's text of two spaces gives way to
    // the entry's own field, but " Gem " is returned with its spaces.
    if (!entry) return {};
    const auto shown = entry->TryGetPresentable<NameDescriptionIconPresentable>();
    const std::string text = shown ? read(*shown) : "";
    return base::Trim(text).empty() ? entry->*own : text;
}

// Both the theme and the background image start from this trimmed name. It is empty without an
// entry or a background.
std::string ClassOf(const Entry* entry) {
    return entry && entry->Background ? std::string(base::Trim(entry->Background->ClassName)) : "";
}

}  // namespace

std::string ResolveIcon(const Entry* entry) {
    return Resolve(
        entry, [](const auto& shown) { return shown.icon(); }, &Entry::Icon);
}

std::string ResolveTitle(const Entry* entry) {
    return Resolve(
        entry, [](const auto& shown) { return Name(shown); }, &Entry::Title);
}

std::string ResolveDescription(const Entry* entry) {
    return Resolve(
        entry, [](const auto& shown) { return Description(shown); }, &Entry::Description);
}

Rarity ResolveRarity(const Entry* entry) {
    const auto rare = entry ? entry->TryGetPresentable<RarityPresentable>() : std::nullopt;
    const auto rarity = static_cast<Rarity>(rare ? rare->rarity() : 0);
    // The number comes from message data and may lie outside the enum's named range. Such values
    // become Unspecified, so callers can compare tiers without checking the range again.
    return rarity < Rarity::Unspecified || rarity > Rarity::T9 ? Rarity::Unspecified : rarity;
}

BrokerageItemCardRarity ResolveCardRarity(const Entry* entry) {
    using enum BrokerageItemCardRarity;
    const Rarity rarity = ResolveRarity(entry);
    // Tiers below T3, including Unspecified, count as Common, T3 and T4 as Rare, and T5 upwards as
    // Legendary.
    return rarity < Rarity::T3 ? Common : rarity < Rarity::T5 ? Rare : Legendary;
}

std::string ResolveRankLabel(const Entry* entry) {
    const Rarity rarity = ResolveRarity(entry);
    // An unspecified rarity has no rank. The empty text makes RichBrokeragePresentation hide the
    // label.
    if (rarity == Rarity::Unspecified) return {};
    return StringUtils::Format(CommonStrings::RankWithValue, static_cast<int32_t>(rarity));
}

BrokerageItemCardRarity ResolveTheme(const Entry* entry) {
    // Lower case makes the search for "t3" to "t9" independent of how the class name is written.
    const std::string name = base::ToLower(ClassOf(entry));
    // The search runs downwards, so the highest tier found in the name wins. A class "Card_T4"
    // fails for 9 to 5, matches "t4" and gives Rare, whatever the entry's rarity. Names with just
    // "t1" or "t2" match nothing here and fall through to the rarity.
    for (int tier = 9; tier >= 3; --tier) {
        if (name.find("t" + std::to_string(tier)) == std::string::npos) continue;
        return tier >= 5 ? BrokerageItemCardRarity::Legendary : BrokerageItemCardRarity::Rare;
    }
    return ResolveCardRarity(entry);
}

std::string ResolveBackgroundImageKey(const Entry* entry) { return ClassOf(entry); }

}  // namespace BrokeragePresentationResolvers

using namespace BrokeragePresentationResolvers;

void StandardBrokeragePresentation::Bind() {
    RegisterPropertyChangeCallback(
        "BrokeragePresentationEntry", [this](const StandardBrokeragePresentationData& data) {
            const auto& entry = data.BrokeragePresentationEntry();
            // The icon is looked up by class, as the empty first argument leaves the name open.
            MustQ<TrovImage>(*this, {}, "brokerage-presentation__icon")
                .SetImageIfThere(entry ? entry->Icon : "");
            auto* const highlight = Q<TrovImage>({}, "brokerage-presentation__highlight");
            // The highlight is optional in the layout, so this return must stay behind the icon's
            // update.
            if (!highlight) return;
            const auto light =
                entry ? entry->TryGetPresentable<BrokerageHighlightPresentable>() : std::nullopt;
            // There are three cases: without a highlight presentable the image key is empty, a
            // presentable that names no image gets the blue default, and otherwise its own key is
            // used.
            highlight->SetImageIfThere(!light                       ? ""
                                       : light->highlight().empty() ? "icon_itemrarity_blue"
                                                                    : light->highlight());
        });
}

void RichBrokeragePresentation::Bind() {
    RegisterPropertyChangeCallback(
        "BrokeragePresentationEntry", [this](const StandardBrokeragePresentationData& data) {
            const Entry* const entry = data.BrokeragePresentationEntry().get();
            MustQ<TrovImage>(*this, "rich-brokerage-presentation__background-image")
                .SetImageIfThere(ResolveBackgroundImageKey(entry));
            MustQ<TrovImage>(*this, "rich-brokerage-presentation__icon")
                .SetImageIfThere(ResolveIcon(entry));
            ShowText("rich-brokerage-presentation__rank", ResolveRankLabel(entry));
            ShowText("rich-brokerage-presentation__title", ResolveTitle(entry));
            ShowText("rich-brokerage-presentation__description", ResolveDescription(entry));
            using enum BrokerageItemCardRarity;
            // The map must have an entry for each result of ResolveTheme, which returns one of
            // these three and never Unknown.
            static const std::map<BrokerageItemCardRarity, std::string> themes = {
                {Common, "rich-brokerage-presentation--theme-common"},
                {Rare, "rich-brokerage-presentation--theme-rare"},
                {Legendary, "rich-brokerage-presentation--theme-legendary"}};
            // The whole map is passed, not just the new class, so that the theme of a previous
            // entry can be told apart and replaced.
            SwapInClassList(*this, ResolveTheme(entry), themes);
        });
}

void RichBrokeragePresentation::ShowText(const char* label, const std::string& text) {
    auto& shown = MustQ<toolkit::Label>(*this, label);
    shown.SetText(text);
    // A blank text hides its label, and a later entry with text shows it again, since visibility
    // is set on each call.
    SetVisible(&shown, !base::Trim(text).empty());
}

}  // namespace ui
