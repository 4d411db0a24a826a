/*
 * Shows a hero's portrait, name and spoken text, and places the speech bubble through a style
 * class. SetData stores the values first and writes them to the child elements only if the element
 * is bound; otherwise they wait in the fields for UpdateElement. The bubble position can also come
 * from an attribute of the document, which takes the same path through SetBubblePosition.
 */
#include "screens/fte/FTEPortraitDialogue.h"

#include "heroes/roster/CharactersManager.h"
#include "heroes/schemas/Characters.h"
#include "toolkit/controls/Documents.h"
#include "toolkit/controls/Label.h"
#include "trov/assets/cosmetics/common/presentables/cosmetics.pb.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/utils/HeroUtils.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/heroes/HeroPictures.h"
#include "ui/widgets/texts/ComicBubble.h"

namespace ui {

using simulation::BubblePosition;

void FTEPortraitDialogue::SetData(BubblePosition bubblePosition, const std::string& heroTemplateId,
                                  const std::string& text) {
    _heroTemplateId = heroTemplateId;
    _dialogueText = text;
    SetBubblePosition(bubblePosition);
    if (IsBound()) UpdateElement();
}

// The numeric value of the position is the index into the table, so the rows must keep the order
// of the enum. For example, value 0 gives the class "fte-dialogue--bubble-top-left" and a tail at
// BottomMidRight.
void FTEPortraitDialogue::SetBubblePosition(BubblePosition position) {
    constexpr struct {
        const char* Class;
        TailPosition Tail;
    } looks[] = {{"top-left", TailPosition::BottomMidRight},
                 {"top-right", TailPosition::BottomMidLeft},
                 {"bottom-right", TailPosition::TopMidLeft},
                 {"bottom-left", TailPosition::TopMidRight},
                 {"", TailPosition::None}};
    const auto classOf = [&](BubblePosition of) {
        return std::string("fte-dialogue--bubble-") + looks[static_cast<int>(of)].Class;
    };
    // The exchange stores the new position and yields the old one, so the old class goes before
    // the new one is added and two positions never apply together.
    RemoveClass(classOf(std::exchange(_bubblePosition, position)));
    AddClass(classOf(_bubblePosition));
    if (auto* const bubble = Q<ComicBubble>()) {
        bubble->SetTailPosition(looks[static_cast<int>(position)].Tail);
    }
}

void FTEPortraitDialogue::UpdateElement() {
    SetBubblePosition(_bubblePosition);
    auto* const bubble = Q<ComicBubble>();
    // An empty text leaves the bubble with the text that it already has.
    if (bubble && !_dialogueText.empty()) bubble->SetText(_dialogueText);
    const bool hasHeroes = GameUIManager::ManagerOfType<heroes::CharactersManager>() != nullptr;
    // Without a hero ID, a characters manager or a matching hero, the portrait and the name stay
    // as they were, but the bubble is already up to date.
    if (_heroTemplateId.empty() || !hasHeroes) return;
    const auto hero = HeroUtils::GetCharacterFromTemplateID(_heroTemplateId);
    if (!hero) return;
    const auto cosmetic = hero->Cosmetic();
    if (auto* const portrait = Q<HeroPortrait>()) {
        portrait->SetHeroAsset(cosmetic ? cosmetic->card_pose() : "");
    }
    WriteText(*this, "fte-portrait__name",
              trov::assets::characters::common::Name(*hero->Template()));
}

void FTEPortraitDialogue::DeclareAttributes(toolkit::Attributes& attributes) const {
    TrovVisualElement::DeclareAttributes(attributes);
    attributes.Add("bubble-position", &FTEPortraitDialogue::SetBubblePosition);
}

}  // namespace ui
