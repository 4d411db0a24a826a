#pragma once

#include "heroes/roster/ICharacter.h"
#include "ui/drawers/ScreenWithSideDrawer.h"
#include "ui/widgets/base/TrovVisualElement.h"

namespace ui {

/// A heading within a drawer's body: the label "header-label".
class SideDrawerSubHeader : public TrovVisualElement {
public:
    void SetLabelText(const std::string& text);
    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void UpdateElement() override;

private:
    std::string _text;
};

struct SideDrawerHeroInfoData : SideDrawerBaseData {
    explicit SideDrawerHeroInfoData(heroes::ICharacterPtr character = nullptr)
        : SideDrawerBaseData(UIPosition::Right), Character(std::move(character)) {}
    heroes::ICharacterPtr Character;
};

/// Describes a hero, whether or not the player owns it: its stats at the highest level and the
/// special moves that it can learn.
class SideDrawerHeroInfo final : public ScreenWithSideDrawer<SideDrawerHeroInfoData> {
protected:
    void OnInit() override;

private:
    void Head(const char* part, const std::string& text);
    void ShowStats(const heroes::CharacterValues& hero);
    void ShowMoves(const heroes::CharacterValues& hero);
    void AddRow(const char* list, const std::string& icon, const std::string& label,
                const std::string& value);
};

}  // namespace ui
