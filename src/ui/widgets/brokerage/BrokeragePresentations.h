#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"
#include "ui/widgets/base/Rarity.h"
#include "ui/widgets/brokerage/BrokerageItemCardData.h"

namespace ui {

/// What is said and drawn of a reward. Its presentables go before its own texts. None has none.
namespace BrokeragePresentationResolvers {

using Entry = economy::StandardPresentationEntry;

std::string ResolveIcon(const Entry* entry);
std::string ResolveTitle(const Entry* entry);
std::string ResolveDescription(const Entry* entry);
Rarity ResolveRarity(const Entry* entry);
BrokerageItemCardRarity ResolveCardRarity(const Entry* entry);
/// "RANK 4"
std::string ResolveRankLabel(const Entry* entry);
/// By the tier that the background's class names, else by the rarity.
BrokerageItemCardRarity ResolveTheme(const Entry* entry);
/// The background's class is its picture's key too.
std::string ResolveBackgroundImageKey(const Entry* entry);

}  // namespace BrokeragePresentationResolvers

/// On an item card: its picture, and behind that a light where the reward is to stand out.
class StandardBrokeragePresentation
    : public VisualElementWithSubscriptionsOf<StandardBrokeragePresentationData> {
protected:
    void Bind() override;
};

/// On a larger card: also what the reward is called and does.
class RichBrokeragePresentation
    : public VisualElementWithSubscriptionsOf<StandardBrokeragePresentationData> {
protected:
    void Bind() override;

private:
    void ShowText(const char* label, const std::string& text);
};

}  // namespace ui
