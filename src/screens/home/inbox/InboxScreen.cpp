/*
 * Runs the inbox: a filter picks the mails, a list shows them, and the selected one appears with
 * its buttons. Mails flow from the BulletinManager through the list controller, whose callback
 * Open follows the selected mail. Requests go the other way: buttons call Ask, which counts open
 * questions, and Update makes the buttons rest until the count is back at zero. OnInit must run
 * before Bind, since it creates the list and, through the first SetFilter, the buttons that Update
 * reads.
 */
#include "screens/home/inbox/InboxScreen.h"

#include <google/protobuf/struct.pb.h>

#include "base/CompositeFormat.h"
#include "economy/brokerage/BrokerageChoicesManager.h"
#include "engagement/bulletins/BulletinManager.h"
#include "screens/home/inbox/InboxContent.h"
#include "toolkit/controls/Label.h"
#include "ui/core/messages/EconomyMessages.h"
#include "ui/core/messages/PlatformMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/MissionStrings.h"
#include "ui/core/utils/TrovHeaderData.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/elements/WhileAlive.h"
#include "ui/foundation/items/ItemListView.h"
#include "ui/foundation/services/AudioEvents.h"
#include "ui/widgets/buttons/StandardButtonRow.h"
#include "ui/widgets/menus/SideMenu.h"
#include "zek/assets/calltoaction/common/calltoaction.pb.h"
#include "zek/services/brokerage/common/brokerage.pb.h"

namespace ui {

using engagement::BulletinPtr;
using enum StandardButtonStyle;

namespace {

/// An entry of the side menu, with the action for all mails that pass its filter.
struct Filter {
    InboxListItemFilterKey Key;
    Text Name;
    const char* Icon;
    Text Action;
    StandardButtonStyle Style;
    // Which requests the action sends: Reads marks unread mails as read, Claims claims open
    // rewards. With both set, one press can send two messages.
    bool Reads, Claims;
};
// The order is that of the menu, whose index SetFilter uses to look up the entry. Update searches
// by key and expects a match, so each key needs an entry. Button callbacks keep references to
// entries, which is possible because the array has static storage.
constexpr Filter filters[] = {
    {InboxListItemFilterKey::All, InboxStrings::FilterAllMail, "icon_side_menu_all_mail",
     InboxStrings::ActionClaimReadAll, Primary, true, true},
    {InboxListItemFilterKey::Notices, InboxStrings::FilterNotices, "icon_side_menu_notices",
     InboxStrings::ActionReadAll, Secondary, true, false},
    {InboxListItemFilterKey::Rewards, InboxStrings::FilterRewards, "icon_side_menu_mail_rewards",
     InboxStrings::ActionClaimAll, Secondary, false, true},
};

bool IsUnread(const BulletinPtr& mail) { return !mail->Read(); }
bool IsUnclaimed(const BulletinPtr& mail) { return mail->HasUnclaimedRewards(); }
// A mail is ready to be deleted in bulk once it is read and holds nothing to claim. One that never
// had rewards qualifies as soon as it is read.
bool IsDone(const BulletinPtr& mail) { return !IsUnread(mail) && !IsUnclaimed(mail); }

std::vector<std::string> IdsOf(const InboxListController::Mails& mails,
                               bool (*which)(const BulletinPtr&)) {
    std::vector<std::string> ids;
    for (const BulletinPtr& mail : mails) {
        if (which(mail)) ids.push_back(mail->ID());
    }
    return ids;
}

/// Lets the player make the choices that are still open in a mail's rewards.
void OfferPendingChoices() {
    using economy::BrokerageChoicesManager;
    const auto* const login = GameUIManager::ManagerOfType<platform::ILocalEntityProvider>();
    const std::string player = login ? login->LocalEntityID() : "";
    economy::ExchangeResult::Message exchange;
    for (const auto& choice :
         GameUIManager::Instance().Store.State()->BrokerageChoices.Entities()) {
        // The choices that pass share one message, with a line each. Of three choices triggered at
        // "bulletin", "mission" and "", only the first gets a line.
        if (choice->trigger_location() != "bulletin") continue;
        auto& line = *exchange.add_ledger();
        line.set_entity_i_d(player);
        line.set_type(BrokerageChoicesManager::NofMChoiceBrokerType);
        line.set_i_d(EncodedForID(*choice));
        line.set_q(1);
        line.set_op(zek::services::brokerage::common::OP_GIVE);
        auto& extra = *line.mutable_extra()->mutable_fields();
        extra[BrokerageChoicesManager::ExtraDataNumPicks].set_number_value(choice->num_picks());
        extra[BrokerageChoicesManager::ExtraDataChoiceID].set_string_value(choice->choice_i_d());
    }
    // Without a player the lines would have no receiver, and without lines there is nothing to
    // offer.
    if (player.empty() || exchange.ledger().empty()) return;
    GameUIManager::SendUIMessage(
        TrovTransactionLedgerMessage(std::make_shared<economy::ExchangeResult>(exchange)));
}

}  // namespace

InboxScreenData::InboxScreenData() {
    HeaderTitle = StringsBase::GetString("ID_COMMON_TITLES_BASE_INBOX");
    HeaderState = TrovHeaderState::SHOW_BACK;
}

void InboxScreen::OnInit() {
    // Both rows must be known before the list exists, as its callback Open uses _contentActions.
    _listActions = &MustQ<StandardButtonRow>(*this, "list-actions");
    _contentActions = &MustQ<StandardButtonRow>(*this, "content-actions");
    _list.emplace(MustQ<ItemListView>(*this, "list-view"), Data()->OpenToBulletinID,
                  [this](const BulletinPtr& mail) { Open(mail); });

    auto& menu = MustQ<SideMenu>(*this);
    std::vector<SideMenuItemData> entries;
    for (const Filter& filter : filters) entries.push_back({filter.Icon, filter.Name});
    menu.SetData(entries);
    menu.MenuSelectionCallback = [this](int index) { SetFilter(index); };
    // Comes after the callback is set, because this selects the first filter through it, which
    // creates the list's buttons.
    menu.SetInitialHighlightIndex(0);
    OfferPendingChoices();
}

void InboxScreen::Bind() {
    const auto* const inbox = GameUIManager::ManagerOfType<engagement::BulletinManager>();
    if (!inbox) return;
    // This also emits when a single mail changes.
    AddSubscription(inbox->BulletinsAsObservable().Subscribe([this](const auto& mails) {
        _list->SetMails(mails);
        // Needed even if the rows stay as they are: a mail that was read or claimed changes the
        // count and what the buttons can do.
        Update();
    }));
}

void InboxScreen::SetFilter(int index) {
    const Filter& filter = filters[index];
    _list->SetActiveFilterKey(filter.Key);
    _listActions->ClearButtons();
    _listActions->AddButton(filter.Style, filter.Action, [this, &filter] {
        // A copy, because sending the first message may already change the list, and the second is
        // meant for the mails shown at the press.
        const auto mails = _list->ListData();
        if (filter.Reads) Ask<TrovMarkAsReadBulletinMessage>(IdsOf(mails, IsUnread));
        if (filter.Claims) Ask<TrovClaimBulletinMessage>(IdsOf(mails, IsUnclaimed));
    });
    _listActions->AddButton(Tertiary, InboxStrings::ActionDeleteRead, [this] {
        Ask<TrovDeleteBulletinMessage>(IdsOf(_list->ListData(), IsDone));
    });
    Update();
}

void InboxScreen::Update() {
    const auto& mails = _list->ListData();
    const Filter& filter = *std::ranges::find(filters, _list->ActiveFilterKey(), &Filter::Key);
    // The number counts unread mails, not rows: with one of two mails read, it says "(1)".
    MustQ<toolkit::Label>(*this, "list-heading")
        .SetText(base::CompositeFormat("{0} ({1})", std::string(filter.Name),
                                       std::ranges::count_if(mails, IsUnread)));

    const auto enable = [this](StandardButton* button, bool hasWork) {
        if (!button) return;
        const auto data = button->GetOrCreateData();
        data->SetIsEnabled(hasWork);
        data->SetIsResting(_questions > 0);
    };
    // Relies on the order in SetFilter: the filter's action is first, deleting is last.
    enable(_listActions->GetButtons().front(),
           (filter.Reads && std::ranges::any_of(mails, IsUnread)) ||
               (filter.Claims && std::ranges::any_of(mails, IsUnclaimed)));
    enable(_listActions->GetButtons().back(), std::ranges::any_of(mails, IsDone));
    for (StandardButton* const button : _contentActions->GetButtons()) enable(button, true);
}

void InboxScreen::Open(const BulletinPtr& mail) {
    _mail = mail;
    MustQ<InboxContent>(*this).SetMail(mail);
    _actions.End();
    _contentActions->ClearButtons();
    if (!mail) return;
    // Rebuilds the buttons only if something they depend on changes. Marking the mail as read, as
    // requested below, doesn't touch the tuple.
    _actions =
        mail->Changed()
            .Select([](const BulletinPtr& now) {
                return std::tuple(now->HasUnclaimedRewards(), now->CTA().url(), now->CTA().text());
            })
            .DistinctUntilChanged()
            .Subscribe([this] { ShowContentActions(); });
    PlayAudioEvent("event:/Sfx/_UI/Home/UI_Message_Open");
    // Sent without Ask, so that opening a mail doesn't make the buttons rest until an answer
    // comes.
    GameUIManager::SendUIMessage(TrovMarkAsReadBulletinMessage({mail->ID()}));
}

void InboxScreen::ShowContentActions() {
    _contentActions->ClearButtons();
    const std::vector<std::string> ids{_mail->ID()};
    // While rewards are unclaimed, claiming is the only button, so the mail can't be deleted from
    // here along with them.
    if (_mail->HasUnclaimedRewards()) {
        _contentActions->AddButton(Primary, InboxStrings::ActionClaim,
                                   [this, ids] { Ask<TrovClaimBulletinMessage>(ids); });
        return Update();
    }
    _contentActions->AddButton(Tertiary, InboxStrings::ActionDelete,
                               [this, ids] { Ask<TrovDeleteBulletinMessage>(ids); });
    const auto& link = _mail->CTA();
    // External links are shown by InboxContent, so a link never appears in both places.
    if (!link.url().empty() && !InboxContent::IsUrlExternal(link.url())) {
        _contentActions->AddButton(
            Primary, link.text().empty() ? InboxStrings::ActionCta : link.text(),
            [url = link.url()] { GameUIManager::SendUIMessage(TrovLinkMessage(url)); });
    }
    Update();
}

template <class T>
void InboxScreen::Ask(std::vector<std::string> ids) {
    if (ids.empty()) return;
    // Counted before sending, as the answer may arrive during the call. Claiming and reading all
    // can raise the count to 2, and the buttons then rest until both are answered.
    ++_questions;
    Update();
    const auto answered = WhileAlive(*this, [this] {
        --_questions;
        Update();
    });
    // Success and failure share one callback, since either ends the wait. After a failure the
    // player can press again.
    GameUIManager::SendUIMessage(T(std::move(ids)), answered, answered);
}

}  // namespace ui
