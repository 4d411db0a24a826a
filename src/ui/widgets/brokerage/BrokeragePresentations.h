#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"
#include "ui/widgets/base/Rarity.h"
#include "ui/widgets/brokerage/BrokerageItemCardData.h"

namespace ui {

/// These functions determine how a reward is displayed. Its presentables take precedence over its
/// own texts. A null entry gives empty results.
namespace BrokeragePresentationResolvers {

using Entry = economy::StandardPresentationEntry;

std::string ResolveIcon(const Entry* entry);
std::string ResolveTitle(const Entry* entry);
std::string ResolveDescription(const Entry* entry);
Rarity ResolveRarity(const Entry* entry);
BrokerageItemCardRarity ResolveCardRarity(const Entry* entry);
/// Returns a text such as "RANK 4".
std::string ResolveRankLabel(const Entry* entry);
/// Returns the tier that the background's style class names, or else the rarity.
BrokerageItemCardRarity ResolveTheme(const Entry* entry);
/// Returns the background's style class, which is also the key of its image.
std::string ResolveBackgroundImageKey(const Entry* entry);

}  // namespace BrokeragePresentationResolvers

/// The content of an item card: its image, with a glow behind it if the reward is highlighted.
class StandardBrokeragePresentation
    : public VisualElementWithSubscriptionsOf<StandardBrokeragePresentationData> {
protected:
    void Bind() override;
};

/// The content of a larger card, which also shows the reward's name and description.
class RichBrokeragePresentation
    : public VisualElementWithSubscriptionsOf<StandardBrokeragePresentationData> {
protected:
    void Bind() override;

private:
    void ShowText(const char* label, const std::string& text);
};

}  // namespace ui
