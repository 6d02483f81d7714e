/*
 * Walks the player through replacing or removing the rune at one place of a hero's rune page. Show
 * stores the place, the optional new rune and the callback before opening the panel, because
 * ShowPanelImpl draws from them. From then on m_steleId is the only choice that changes: the stele
 * buttons set it, UpdateUI shows it, and RunChanging combines it with the presence of m_rune to
 * pick the kind of request. The callback runs only after that request has succeeded.
 */
#include "heroes/runes/popup_rune_equip_change.h"

#include "core/client_const.h"
#include "core/looks/prefabs_lib.h"
#include "core/scene_util.h"
#include "data/tables/items.h"
#include "data/tables/runes.h"
#include "player/goods/goods.h"
#include "player/goods/user_runes.h"
#include "player/my_user_data.h"
#include "player/units/user_unit.h"
#include "player/user_options.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/widget_util.h"
#include "ui/widgets/heroes/rune_slot_ui.h"

COMPONENT(PopupRuneEquipChange)

using EnumData::RuneEquipType;

namespace {

// A kind of stele can be spent only while the raid against its beast is open.
constexpr struct {
    // Path of the button below the popup's root. A prefab may lack one, so users of the table test
    // the result of Find.
    const char* name;
    int itemId;
    // A pointer to member, so the flag is read from the current UserOptions at the time of use and
    // not copied into this constant table.
    bool UserOptions::*isOpen;
} steles[] = {{"Steles/BlueDragon", ClientConst::RaidStuffSteleBD, &UserOptions::raidBlueDragonEnable},
              {"Steles/VermilionBird", ClientConst::RaidStuffSteleVB, &UserOptions::raidVermilionBirdEnable},
              {"Steles/WhiteTiger", ClientConst::RaidStuffSteleWT, &UserOptions::raidWhiteTigerEnable},
              {"Steles/BlackTortoise", ClientConst::RaidStuffSteleBT, &UserOptions::raidBlackTortoiseEnable}};

}  // namespace

void PopupRuneEquipChange::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("ChangeRune", &PopupRuneEquipChange::ChangeRune);
}

// Needs a worn rune, since ShowPanelImpl dereferences place.rune() without a test. If the place is
// empty or the popup can't be created, it returns silently and the callback is not run.
void PopupRuneEquipChange::Show(const RuneUtil::Place& place, std::shared_ptr<UserRuneItem> rune,
                                engine::Callback<void()> callback) {
    auto* const popup =
        place.rune() ? Util::InstantiateOnUIRoot<PopupRuneEquipChange>(PrefabsLib::popupRuneEquipChange())
                     : nullptr;
    if (!popup) return;
    popup->m_place = place;
    popup->m_rune = std::move(rune);
    popup->m_callback = std::move(callback);
    popup->ShowPanel();
}

void PopupRuneEquipChange::ShowPanelImpl() {
    const RuneItemSlot& worn = *m_place.rune();
    Util::SetUILabel(object().Find("Title/Label"), m_rune ? "보패 승계" : "보패 회수");
    Util::SetUILabel(object().Find("BtnEquip/Label"), m_rune ? "승계" : "회수");
    const auto& page = Mine().userRuneSlots->GetPage(m_place.hero->id, m_place.page);
    if (const auto* const source = Util::GetSpecificComponent<RuneSlotUI>(&object(), "Source/Rune"))
        source->SetUserRune(page, m_place.number);
    Util::SetUILabel(object().Find("Source/Name"), worn.nameWithPrefix());

    // These parts describe the successor, so they are hidden when the old rune is only removed.
    for (const char* const part : {"Target", "Arrow", "Percent"})
        Util::SetObjectVisible(object().Find(part), m_rune != nullptr);
    if (const auto* const target = Util::GetSpecificComponent<RuneSlotUI>(&object(), "Target/Rune");
        m_rune && target) {
        const Rune& rune = *m_rune->runeInfo();
        // The experience that the new rune would take over, worked out from both runes and what
        // the worn one has gathered. It is only a preview here: the request doesn't send it.
        const int exp = PermanentDataUtil::GetRuneRestoreExp(worn.id(), rune.id, worn.exp);
        target->SetUserRuneItem(m_rune);
        // Comes after SetUserRuneItem, so that the passive is shown with the inherited experience
        // and not with the item's own.
        if (auto* const passive = target->runePassiveUI())
            passive->SetRunePassive(m_rune->runePassiveInfo(), rune.tier, exp);
        // The ratio is kept in tenths of a percent: 255 becomes 25.5 and is shown as "25.5%",
        // while 300 is shown as "30%".
        const float ratio =
            static_cast<float>(PermanentDataUtil::GetRuneRestoreRatio(worn.id(), rune.id)) / 10;
        Util::SetUILabel(object().Find("Percent"), {"{0:0.##}%", ratio});
        Util::SetUILabel(object().Find("Target/Name"), m_rune->nameWithPrefix());
    }
    for (const auto& stele : steles)
        if (engine::Object* const button = object().Find(stele.name)) {
            Util::SetButtonEnable(button, UserOptions::instance().*stele.isOpen);
            // The id is captured by value, so each button passes its own stele to the shared
            // handler.
            Util::SetButtonClick(button, {this, [this, id = stele.itemId] { OnToggleStele(id); }});
        }
    UpdateUI();
}

// Must follow every change of m_steleId, as the selection marks and the state line are derived
// from it alone. It also reads the owned counts anew.
void PopupRuneEquipChange::UpdateUI() const {
    // Depends on the worn rune, not on the stele, so all kinds show the same amount.
    const int need = m_place.rune() ? m_place.rune()->runePd->reproductionAmount : 0;
    for (const auto& stele : steles) {
        const engine::Object* const button = object().Find(stele.name);
        if (!button) continue;
        Price::OfItem(stele.itemId, need).Show(button->Find("Icon"));
        Util::SetUILabel(button->Find("Owned"), {"보유 {0}", Util::GetItemCount(stele.itemId)});
        Util::SetObjectVisible(button->Find("Selected"), stele.itemId == m_steleId);
    }
    // A chosen stele wins over the other cases: the old rune is returned whether or not a new one
    // replaces it. Without a stele it breaks if there is a successor; otherwise the player still
    // has to choose.
    Util::SetUILabel(object().Find("Source/State"), m_steleId != 0 ? "회수됩니다."
                                                    : m_rune       ? "파괴됩니다."
                                                                   : "위패를 선택하세요.");
}

// ---- Steles

void PopupRuneEquipChange::OnToggleStele(int steleId) {
    // The question comes only when a replacement goes from no stele to one. Switching between
    // kinds, deselecting, and any choice in a plain removal take effect at once.
    if (m_rune && m_steleId == 0) {
        StartRoutine(AskForStele(steleId));
    } else {
        // Pressing the chosen kind again clears it, and another kind replaces it, so at most one
        // is selected. With 7 chosen, pressing 7 gives 0 and pressing 8 gives 8.
        m_steleId = m_steleId == steleId ? 0 : steleId;
        UpdateUI();
    }
}
engine::Routine PopupRuneEquipChange::AskForStele(int steleId) {
    if (!co_await Confirm("회수 확인",
                          "위패를 사용하면, 승계 시 착용하고 있던 보패를\n 효과 LV이 1인 상태로 다시 "
                          "복원할 수 있습니다.\n위패를 사용하시겠습니까?"))
        co_return;
    // Set only after the player agrees. Declining leaves 0, so the next press asks again.
    m_steleId = steleId;
    UpdateUI();
}

// The texts are taken by value because a routine can outlive the caller's temporaries. A popup
// that can't be created counts as a refusal.
engine::RoutineOf<bool> PopupRuneEquipChange::Confirm(LocalizedText title, LocalizedText text) const {
    const engine::Ref question = PanelPopup2Buttons::CreateInstance();
    if (!question) co_return false;
    question->SetTitle(std::move(title));
    question->SetLabel4(std::move(text));
    question->SetYes("확인");
    question->SetCancel("취소");
    question->ShowPanel();
    co_return co_await WaitForYes(question);
}

// ---- Changing the rune

engine::Routine PopupRuneEquipChange::RunChanging() {
    // Read again when the button is pressed. It is 0 if the place no longer holds a rune.
    const int need = m_place.rune() ? m_place.rune()->runePd->reproductionAmount : 0;
    // Removal is possible only with a stele. Past this point at least one of m_rune and m_steleId
    // is set, which the choice of type below relies on.
    if (!m_rune && m_steleId == 0) {
        PanelPopupCenterText::Show("소모할 위패를 선택해지 않았습니다. 위패를 선택해주세요.", 1);
        co_return;
    }
    // An amount of 0 is refused as well: it means that there is no price for restoring this rune,
    // not that restoring is free.
    if (m_steleId != 0 && (need == 0 || Util::GetItemCount(m_steleId) < need)) {
        const Item* const stele = Rows<Item>()[m_steleId];
        PanelPopupCenterText::Show(
            {"{0}이(가) 부족하여 회수할 수 없습니다.", stele ? std::string_view(stele->name) : "위패"}, 1);
        co_return;
    }
    // Only a restored rune comes back to the inventory, so a change that breaks the old one skips
    // this test.
    if (m_steleId != 0 && Mine().userRuneItems->isInvenMaxAmount(0)) {
        PanelPopup1BtnConfirm::ShowPopup("보패 보유량 초과",
                                         "보패 보유량을 초과하여\n회수를 시도할 수 없습니다.");
        co_return;
    }
    const LocalizedText question =
        !m_rune ? "위패를 사용하여 착용하고 있던 보패를 회수합니다.\n회수 시 보패 효과는 LV 1이 "
                  "됩니다.\n보패를 회수하시겠습니까?"
        : m_steleId != 0 ? "회수 기능을 사용하여\n착용하고 있던 보패는 효과 LV이 1인 상태로\n복원할 수 "
                           "있습니다.\n승계하시겠습니까?"
                         : "회수 기능을 사용하지 않으면\n착용하고 있던 보패는 파괴됩니다.\n승계하시겠습니까?";
    if (!co_await Confirm(m_rune ? "승계 확인" : "회수 확인", question)) co_return;
    // No new rune gives Restore, a new rune with a stele UseItemChange, and a new rune alone
    // Change.
    const RuneEquipType type = !m_rune          ? RuneEquipType::Restore
                               : m_steleId != 0 ? RuneEquipType::UseItemChange
                                                : RuneEquipType::Change;
    // Srl 0 stands for "no new rune" and stele id 0 for "no stele". On failure the popup stays
    // open with its choices kept, so the player can try again.
    if (!co_await RuneUtil::EquipRune(m_place, m_rune ? m_rune->srl : 0, type, m_steleId)) co_return;
    // Moved into the routine first, so that calling it after ClosePanel doesn't depend on the
    // popup's members.
    const auto callback = std::move(m_callback);
    ClosePanel();
    callback();
}
