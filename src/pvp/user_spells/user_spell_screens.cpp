/*
 * Shows the points and spells of a match and passes the player's choice on. The button opens the
 * list, and a row either opens the spell's description or, through Use, closes the list and starts
 * the spell in UserSpellAction. The gauge reads both wallets again whenever one of its events is
 * raised, while the list reads them once as it opens. Widgets are found by their names in the
 * prefabs, so renaming a child there means changing it here.
 */
#include "pvp/user_spells/user_spell_screens.h"

#include "battle/flow/unit_turn_order.h"
#include "core/battle/running_match.h"
#include "core/looks/prefabs_lib.h"
#include "data/tables/skills.h"
#include "engine/widgets/grid.h"
#include "engine/widgets/progress_bar.h"
#include "pvp/user_spells/user_spell_action.h"
#include "pvp/user_spells/user_spell_rule.h"
#include "ui/construction.h"
#include "ui/ui_components.h"
#include "ui/widget_util.h"

COMPONENT(ClickUserSpell)
COMPONENT(PanelUserSpell)
COMPONENT(PanelTopUserSpellGauge)
COMPONENT(PopupPlayUserSpell)
COMPONENT(PopupNoticeUserSpell)

using Zorvik::UnitSide;

static void Tell(const UserSpell& spell, const engine::Object& screen) {
    Util::SetUILabel(screen.Find("Name"), spell.name);
    // The description is a pattern, and effectValue fills its {0}.
    Util::SetUILabel(screen.Find("Desc"), {spell.desc, spell.effectValue});
}
static void ShowWallet(const engine::Object* gauge, UnitSide side) {
    if (!gauge) return;
    const int cash = UserSpellRule::instance().wallet(side).Cash;
    // The cheat can set the limit to 0, and the bar divides by it. With 3 of 10 points the bar is
    // filled to 0.3.
    const int most = std::max(UserSpellWallet::most, 1);
    Util::SetUILabel(gauge->Find("Value"), {"{0} / {1}", cash, most});
    if (auto* const bar = gauge->Get<engine::ProgressBar>())
        bar->SetValue(static_cast<float>(cash) / static_cast<float>(most));
}

// ---- The button and the list of spells

void ClickUserSpell::OnStarted() {
    // In battles without players' spells the button also leaves UIComponents, so that it isn't
    // registered there while hidden.
    if (UserSpellRule::IsOn()) return;
    UIComponents::instance().Unregister(object());
    object().SetActive(false);
}
void ClickUserSpell::OnClickImpl() { PanelUserSpell::Show(); }

void PanelUserSpell::Show() {
    if (auto* const panel = Util::InstantiateOnUIRoot<PanelUserSpell>(PrefabsLib::userSpellPopup()))
        panel->ShowPanel();
}

// Points and buttons show the state at the moment of opening, since the list doesn't listen to
// updateWalletCallBack.
void PanelUserSpell::ShowPanelImpl() {
    ShowWallet(object().Find("Wallet"), UnitSide::OWN);
    engine::Object* const grid = object().Find("List/Scroll View/Grid");
    if (!grid) return;
    const UserSpellWallet& wallet = UserSpellRule::instance().wallet(UnitSide::OWN);
    for (const UserSpell& spell : Rows<UserSpell>()) {
        engine::Object* const row =
            Util::InstantiateOn(PrefabsLib::cellUserSpell(), grid, {.targetName = std::to_string(spell.id)});
        if (!row) return;
        Tell(spell, *row);
        Util::SetUILabel(row->Find("Cost"), std::to_string(spell.cost));
        // The handlers keep a reference to the table's row, not a copy, so the table has to stay
        // loaded while the list is open.
        Util::SetButtonClick(row, [&spell] { PopupNoticeUserSpell::Show(spell); });
        Util::SetButtonClick(row->Find("Use"), {this, [this, &spell] { Use(spell); }});
        Util::SetButtonEnable(row->Find("Use"), wallet.CanBuy(spell.cost));
    }
    // Laid out once, after the last row has been added.
    if (auto* const layout = grid->Get<engine::Grid>()) layout->Reposition();
}

void PanelUserSpell::Use(const UserSpell& spell) {
    // Asked again because the points may have changed since the button was enabled.
    if (!UserSpellRule::instance().wallet(UnitSide::OWN).CanBuy(spell.cost))
        return UserSpellError::ShowError(UserSpellError::ERR_SHORT_OF_CASH);
    // Closed before the spell starts, because the player may next have to pick units on the map.
    ClosePanel();
    UserSpellAction::instance().Action(spell.id);
}

// ---- Both sides' points

void PanelTopUserSpellGauge::Describe(engine::ComponentClass& type) {
    type.Operation("ToggleTooltip", &PanelTopUserSpellGauge::ToggleTooltip);
}

void PanelTopUserSpellGauge::OnStarted() {
    // Three sources are needed: payments change the points, a completed turn can change who holds
    // places and so the income, and the cheat can change the limit alone.
    UserSpellRule::instance().updateWalletCallBack.Add({this, &PanelTopUserSpellGauge::UpdateUI});
    UnitTurns().OnUnitTurnCompleted.Add({this, &PanelTopUserSpellGauge::UpdateUI});
    UserSpellCheat::callBackUpdate.Add({this, &PanelTopUserSpellGauge::UpdateUI});
    UpdateUI();
}

void PanelTopUserSpellGauge::UpdateUI() {
    const auto camp = runningMatch.camps.find(runningMatch.hostUid);
    // A host without an entry in camps is treated as left. If the host is in the right camp, the
    // own points go to "Right" and the enemy's to "Left".
    const bool isLeft = camp == runningMatch.camps.end() || camp->second == EnumData::CampLocation::Left;
    ShowSide("Left", isLeft ? UnitSide::OWN : UnitSide::ENEMY);
    ShowSide("Right", isLeft ? UnitSide::ENEMY : UnitSide::OWN);
    // The tooltip splits the player's own income into its two parts, whichever end the player is
    // shown on.
    const int places = UserSpellRule::instance().GetPayReward(UnitSide::OWN);
    Util::SetUILabel(object().Find("Tooltip/Turn"), {"+{0}", ClientConst::UserSpellAutoPayWallet});
    Util::SetUILabel(object().Find("Tooltip/Places"), {"+{0}", places});
}

void PanelTopUserSpellGauge::ShowSide(const char* place, UnitSide side) {
    const engine::Object* const gauge = object().Find(place);
    if (!gauge) return;
    ShowWallet(gauge, side);
    // The colour follows the side, not the place: the player's own bar is red on the left as well
    // as on the right.
    constexpr engine::Color own{0.85f, 0.26f, 0.18f}, enemy{0.24f, 0.48f, 0.82f};
    Util::SetUISpriteColor(gauge->Find("Fill"), side == UnitSide::OWN ? own : enemy);
    const int places = UserSpellRule::instance().GetPayReward(side);
    Util::SetUILabel(gauge->Find("Income"), {"+{0}", ClientConst::UserSpellAutoPayWallet + places});
    const engine::Object* const marks = gauge->Find("Places");
    // With three marks and two places held, marks 0 and 1 are shown and mark 2 is hidden. Places
    // beyond the number of marks appear in the income only.
    for (int i = 0; marks && i < marks->childCount(); ++i) marks->Child(i)->SetActive(i < places);
}

void PanelTopUserSpellGauge::ToggleTooltip() {
    if (engine::Object* const tooltip = object().Find("Tooltip"))
        tooltip->SetActive(!tooltip->IsActiveSelf());
}

// ---- The description of a spell

void PopupNoticeUserSpell::Show(const UserSpell& spell) {
    auto* const popup = Util::InstantiateOnUIRoot<PopupNoticeUserSpell>(PrefabsLib::noticeUserSpellPopup());
    if (!popup) return;
    // The texts are filled in before the popup opens.
    Tell(spell, popup->object());
    popup->ShowPanel();
}

// ---- The spell that is being cast

PopupPlayUserSpell* PopupPlayUserSpell::Show(const UserSpell& spell) {
    // Returns null if the popup can't be created; the caller then goes on without a banner.
    // Otherwise the caller has to close it, since taps outside are ignored.
    auto* const banner = Util::InstantiateOnUIRoot<PopupPlayUserSpell>(PrefabsLib::popupPlayUserSpell());
    if (!banner) return nullptr;
    Tell(spell, banner->object());
    banner->ShowInvisibleBgPanel();
    return banner;
}
