/*
 * Shows one rune page of a hero, and tells the server which page the hero uses only when the
 * player moves on to another hero or leaves the panel. ShowPage sets m_page and asks for a redraw,
 * and UpdateUI fills the places, the set effect and the stats from that page. m_viewed holds the
 * hero whose choice may still have to be sent; UsePage sends it, so leafing through pages costs no
 * requests.
 */
#include "heroes/runes/panel_unit_rune.h"

#include "commerce/boxes/panel_popup_box_shop.h"
#include "data/passive_util.h"
#include "data/tables/passives.h"
#include "heroes/runes/popup_rune_passive_list.h"
#include "heroes/runes/rune_requests.h"
#include "net/http_request.h"
#include "player/goods/user_runes.h"
#include "player/my_user_data.h"
#include "player/units/user_unit.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/zorvik_tab_buttons.h"
#include "ui/widgets/heroes/rune_slot_ui.h"

COMPONENT(PanelUnitRune)

void PanelUnitRune::Describe(engine::ComponentClass& type) {
    type.Operation("OnClickRunePassiveListBtn", &PanelUnitRune::OnClickRunePassiveListBtn);
    type.Operation("OnClickShop", &PanelUnitRune::OnClickShop);
}

void PanelUnitRune::OnCreated() {
    // A tab's position among its siblings is taken as the page index, so the buttons must stand in
    // the order of the pages with no other object before them.
    if (auto* const tabs = object().GetInChildren<ZorvikTabButtons>(true))
        tabs->OnTabChanged.Add({this, [this](ZorvikButton& tab) { ShowPage(tab.object().siblingIndex()); }});
}
void PanelUnitRune::OnEnabled() {
    // New slot data redraws the panel while it is enabled. OnDisabled has to remove the same pair
    // of object and method.
    Mine().userRuneSlots->deserializeCallback.Add({this, &PanelUnitRune::Invalidate});
}
void PanelUnitRune::OnDisabled() {
    Mine().userRuneSlots->deserializeCallback.Remove({this, &PanelUnitRune::Invalidate});
    UsePage();
}

// ---- The hero's rune pages

void PanelUnitRune::OnShow() {
    // This must come before m_viewed and m_page change, otherwise the choice made for the previous
    // hero would be lost.
    UsePage();
    m_viewed = userUnit();
    ShowPage(m_viewed->runeSlotIndex());
}
void PanelUnitRune::ShowPage(int runeSlotIndex) {
    // The page is set first because the redraw and the listeners of OnPageChanged, who can ask
    // page(), go by it. They are called even if the index is the same as before.
    m_page = runeSlotIndex;
    if (auto* const tabs = object().GetInChildren<ZorvikTabButtons>(true)) tabs->SelectTab(runeSlotIndex);
    Invalidate();
    OnPageChanged();
}
void PanelUnitRune::UsePage() {
    // Taking the hero out of m_viewed means that a second call, such as on disabling, sends
    // nothing again.
    const UnitPointer hero = std::exchange(m_viewed, nullptr);
    // Only a changed page of the player's own hero is sent. If the hero uses page 0 and the player
    // looks at 2 and returns to 0, there is no request; if the player stops at 2, then 2 is sent
    // and the message says 3.
    if (!hero || !hero->isMyUnit() || hero->runeSlotIndex() == m_page) return;
    HttpRequest::Send("/rune/changeRuneSlot", {{"unitId", hero->id}, {"runeSlotIndex", m_page}},
                      [hero, number = m_page + 1](const Reply& reply) {
                          if (RuneUtil::ShowResponseError(reply)) return;
                          RuneUtil::ApplyRunes();
                          PanelPopupCenterText::Show(
                              {"{0}: 이제 보패{1}을(를) 사용합니다.", hero->localizedName(), number},
                              PanelPopupCenterText::toRead);
                      });
}

// ---- Display

void PanelUnitRune::UpdateUI() {
    const auto& page = Mine().userRuneSlots->GetPage(userUnit()->id, m_page);
    int number = 0;
    for (RuneSlotUI* const place : object().GetAllInChildren<RuneSlotUI>(true)) {
        // Places are numbered from 1 in the order in which the children are found. The handlers
        // copy `here`, so a tap acts on the hero and page that were drawn.
        const RuneUtil::Place here{userUnit(), m_page, ++number};
        place->SetUserRune(page, number);
        Util::SetObjectVisible(place->object().Find("Add"), !here.rune());
        place->SetOnClick({this, [here] { RuneUtil::OnPlaceTapped(here); }});
        place->SetOnPassiveClick({this, [here] { RuneUtil::OnPassiveTapped(here); }});
    }
    ShowSet();
    ShowStats();
}

// There are three cases: no set gives a general title and a locked icon, a set that isn't
// activated gives its name with a note that it isn't applied, and an activated set gives the plain
// name and the "Active" mark.
void PanelUnitRune::ShowSet() const {
    engine::Object* const part = object().Find("Set");
    if (!part) return;
    const auto& page = Mine().userRuneSlots->GetPage(userUnit()->id, m_page);
    // A missing page is treated like a page without a set.
    const int complete = page ? page->dbRuneSetPassiveListId() : 0;
    const bool isActive = page && page->runeSetActivated();
    const PassiveList* const entry = Rows<PassiveList>()[complete];
    if (auto* const icon = part->GetInChildren<PassiveUI>(true)) {
        icon->SetPassive(entry ? Rows<Passive>()[entry->passive] : nullptr, entry ? entry->val : 0);
        icon->SetIsLocked(!entry);
    }
    const Text name = entry ? Util::GetPassiveNameByList(complete) : Text();
    Util::SetUILabel(part->Find("Name"), !entry     ? LocalizedText("조합 효과")
                                         : isActive ? LocalizedText(name)
                                                    : LocalizedText("{0} [78FF78]({1})", name, "미적용"));
    Util::SetUILabel(part->Find("Desc"),
                     entry ? Util::GetPassiveDescByList(complete) : "활성화된 조합효과가 없습니다.");
    Util::SetObjectVisible(part->Find("Active"), isActive);
}

void PanelUnitRune::ShowStats() const {
    const auto& page = Mine().userRuneSlots->GetPage(userUnit()->id, m_page);
    const TroopStat stat = page ? page->totalTroopStat() : TroopStat();
    // HP and MP aren't taken from the page's sum of stats but asked for with the hero at hand.
    const auto more = [&](EnumData::UnitResType type) {
        return page ? page->GetExpectedTotalRes(*userUnit(), type) : 0;
    };
    const std::pair<const char*, int> values[] = {{"Atk", stat.atk},
                                                  {"Def", stat.def},
                                                  {"Int", stat.inte},
                                                  {"Agi", stat.agi},
                                                  {"Mor", stat.mor},
                                                  {"Hp", more(EnumData::UnitResType::HP)},
                                                  {"Mp", more(EnumData::UnitResType::MP)}};
    // The name is part of the object's path: {"Atk", 12} puts "+12" into "Stats/Atk/Value". Zero,
    // as on a missing page, becomes "-".
    for (const auto& [name, value] : values)
        Util::SetUILabel(object().Find(Format("Stats/{0}/Value", name)),
                         value > 0 ? Format("+{0}", value) : "-");
}

void PanelUnitRune::OnClickRunePassiveListBtn() { PopupRunePassiveList::Show(userUnit(), m_page); }
void PanelUnitRune::OnClickShop() { PanelPopupBoxShop::ShowTab(PanelPopupBoxShop::TabMenu::RUNE_BOX); }
