/*
 * Lets the player pick a hero and a look, then applies the choice. Skin mode changes a hero's
 * clothes, Face mode the player's portrait, and Leader mode only the hero on that portrait. Open
 * creates the popup and sets its mode, SelectUnit picks the hero and a first look, UpdateUI
 * refills the hero list, and ShowLooks draws the looks and both previews. Taps on rows change only
 * m_unitId and m_skinItemId. Change then checks the choice and either hands it to m_onChoose or
 * sends a request and waits for the reply.
 */
#include "heroes/looks/popup_skin_item_info.h"

#include "battle/units/troop_man.h"
#include "battle/units/unit_data.h"
#include "battle/units/unit_figure.h"
#include "core/loaded_scene_check_util.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sprites_lib.h"
#include "core/texts/localization.h"
#include "data/tables/items.h"
#include "data/tables/units.h"
#include "net/http_request.h"
#include "player/goods/user_items.h"
#include "player/my_user_data.h"
#include "player/units/user_units.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/widget_util.h"
#include "ui/widgets/heroes/unit_sprite_rotate.h"
#include "ui/widgets/heroes/unit_ui.h"
#include "world/areainfo/panel_area_info.h"
#include "world/menu/panel_user_info.h"

COMPONENT(PopupSkinItemInfo)
COMPONENT(SkinItem)
COMPONENT(SkinItemUnitList)

namespace {

bool Contains(const std::vector<int>& ids, int id) { return std::ranges::find(ids, id) != ids.end(); }

// Sorts by the heroes' names; equal names are sorted by id.
std::vector<int> Sorted(std::vector<int> unitIds, bool isDescending) {
    // Each id needs a row in Units, since its name is read without a check; the callers filter for
    // that. Ids are compared as text, so with equal names 10 comes before 9.
    const auto key = [](int id) {
        return std::pair(std::string(Localization::Get(Rows<Unit>()[id]->name)), std::to_string(id));
    };
    std::ranges::sort(unitIds, {}, key);
    if (isDescending) std::ranges::reverse(unitIds);
    return unitIds;
}
// Changes the hero's figure on the map of a coming battle, if that is open.
void ShowOnMap(int unitId) {
    // Outside that scene there is no figure to refresh. Within it, a unit may still have no
    // figure.
    if (!LoadedSceneCheckUtil::isRecon()) return;
    for (const UnitData* const unit : TroopMan::instance().GetUnitID2Units(unitId))
        if (unit->userUnit().isMyUnit() && unit->figure) unit->figure->OnUnitChanged();
}
void Refuse(const char* why) { PanelPopupCenterText::Show(why, 1); }

}  // namespace

std::vector<int> PopupSkinItemInfo::GetSortedSkinUnitList(bool isDescending) {
    std::vector<int> ids;
    for (const int itemId : PermanentDataUtil::GetSkinItemIDs()) {
        const Skin* const skin = Rows<Skin>()[Rows<Item>()[itemId]->skinId];
        // Several items can dress the same hero, so an id is added only once. Heroes whom the
        // player doesn't have are listed too.
        if (skin && Rows<Unit>()[skin->unitId] && !Contains(ids, skin->unitId)) ids.push_back(skin->unitId);
    }
    return Sorted(std::move(ids), isDescending);
}
std::vector<int> PopupSkinItemInfo::GetSortedKingFaceUnitList(bool isDescending) {
    std::vector<int> ids;
    for (const auto& hero : *Mine().units)
        if (hero->unitInfo() && hero->isAvailableMaxUnitLevel() && !Mine().info->IsKing(hero->id))
            ids.push_back(hero->id);
    ids = Sorted(std::move(ids), isDescending);
    // Added after sorting, so the lord stays first in both directions. The loop has left him out,
    // so he isn't listed twice.
    ids.insert(ids.begin(), Mine().info->kingUnit);
    return ids;
}

std::vector<int> PopupSkinItemInfo::GetSortedLeaderUnitList(bool isDescending) {
    constexpr int neededLevel = 99;
    const UserInfo& player = *Mine().info;
    std::vector<int> ids;
    for (const auto& hero : *Mine().units)
        if (hero->persist && hero->unitInfo() && hero->level() >= neededLevel && !player.IsKing(hero->id))
            ids.push_back(hero->id);
    ids = Sorted(std::move(ids), isDescending);
    ids.insert(ids.begin(), player.kingUnit);
    // Done last so that it can also remove the lord, if his is the face shown now. The list can
    // end up empty, so callers must check before taking its first entry.
    std::erase(ids, player.VisibleFaceUnitID());
    return ids;
}
std::vector<int> PopupSkinItemInfo::GetUnits() const {
    return m_changeType == ChangeType::Skin   ? GetSortedSkinUnitList(m_isDescending)
           : m_changeType == ChangeType::Face ? GetSortedKingFaceUnitList(m_isDescending)
                                              : GetSortedLeaderUnitList(m_isDescending);
}

void PopupSkinItemInfo::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnClickSortOrder", &PopupSkinItemInfo::OnClickSortOrder);
    type.Operation("OnClickChangeFace", &PopupSkinItemInfo::OnChange);
}

void PopupSkinItemInfo::ShowChangeUnitSkin(int unitId) {
    const std::vector<int> heroes = GetSortedSkinUnitList(false);
    if (heroes.empty())
        PanelPopupCenterText::Show("적용 가능한 특수 외형이 없습니다.", 2);
    else
        Show(ChangeType::Skin, Contains(heroes, unitId) ? unitId : heroes[0]);
}
void PopupSkinItemInfo::ShowChanageLeaderFace() {
    const std::vector<int> heroes = GetSortedLeaderUnitList(false);
    if (heroes.empty())
        PanelPopupCenterText::Show("99레벨 장수가 없어 초상화를 변경할 수 없습니다.", 2);
    else
        Show(ChangeType::Leader, heroes[0]);
}
void PopupSkinItemInfo::ShowChangeKingFace() { Show(ChangeType::Face, Mine().info->VisibleFaceUnitID()); }

void PopupSkinItemInfo::ChooseFace(FaceChoice now, engine::Callback<void(FaceChoice)> onChoose) {
    PopupSkinItemInfo* const popup = Open(ChangeType::Face);
    if (!popup) return;
    // Open has filled m_face with the player's own face. It must be replaced before SelectUnit,
    // which reads it to find the applied look. A hero who isn't in the list gives way to the lord,
    // who is always in it.
    popup->m_face = now;
    popup->m_onChoose = std::move(onChoose);
    popup->SelectUnit(Contains(GetSortedKingFaceUnitList(false), now.unitId) ? now.unitId
                                                                             : Mine().info->kingUnit);
}

PopupSkinItemInfo* PopupSkinItemInfo::Open(ChangeType type) {
    auto* const popup = Util::InstantiateOnUIRoot<PopupSkinItemInfo>(PrefabsLib::popupSkinItem());
    if (!popup) return nullptr;
    popup->m_changeType = type;
    popup->m_face = {Mine().info->VisibleFaceUnitID(), Mine().info->SkinItemID};
    Util::SetUILabel(popup->object().Find("Title/Label"),
                     type == ChangeType::Skin ? "외형 변경" : "초상화 변경");
    // No hero is selected yet at this point, so callers must go on with SelectUnit, which fills
    // the lists.
    popup->ShowPanel();
    return popup;
}
void PopupSkinItemInfo::Show(ChangeType type, int unitId) {
    PanelAreaInfo::ClosePopup();
    if (PopupSkinItemInfo* const popup = Open(type)) popup->SelectUnit(unitId);
}

void PopupSkinItemInfo::OnClickSortOrder() {
    m_isDescending = !m_isDescending;
    UpdateUI();
}

void PopupSkinItemInfo::UpdateUI() {
    const bool isFace = m_changeType != ChangeType::Skin;
    std::vector<SkinUnitRow> rows;
    for (const int id : GetUnits())
        rows.push_back({id, isFace, id == m_unitId, {this, &PopupSkinItemInfo::SelectUnit}});
    if (auto* const grid = object().Find("Units")->GetInChildren<UIReuseGrid>())
        grid->ChangeItem(std::move(rows));
    Util::SetUILabel(object().Find("Sort/Label"), {"{0} {1}", "이름", m_isDescending ? "▲" : "▼"});
    ShowLooks();
}

void PopupSkinItemInfo::SelectUnit(int unitId) {
    m_unitId = unitId;
    m_skinItemId = GetAppliedLook();
    // Happens when the applied look belongs to another hero or the player doesn't have this one.
    // If the portrait is hero 5 and hero 8 is tapped, GetAppliedLook gives -1 and the first look
    // of hero 8 is selected. GetLooks always returns at least one entry.
    if (m_skinItemId < 0) m_skinItemId = GetLooks()[0];
    UpdateUI();
}
void PopupSkinItemInfo::SelectSkin(int skinItemId) {
    m_skinItemId = skinItemId;
    ShowLooks();
}

int PopupSkinItemInfo::GetAppliedLook() const {
    // For portraits the applied look is in m_face, and it counts only while that hero is selected.
    // For clothes it is the hero's own skinItemId.
    if (m_changeType != ChangeType::Skin) return m_face.unitId == m_unitId ? m_face.skinItemId : -1;
    const auto hero = Mine().units->GetUserUnitFromID(m_unitId);
    return hero ? hero->skinItemId : -1;
}

// Clothes are listed even if the player doesn't have them yet. Faces are listed only if the player has them,
// and each only once.
std::vector<int> PopupSkinItemInfo::GetLooks() const {
    // Only the hero is chosen in this mode, so the single look is the one the hero wears now.
    if (m_changeType == ChangeType::Leader) {
        const auto hero = Mine().units->GetUserUnitFromID(m_unitId);
        return {hero ? hero->skinItemId : 0};
    }
    std::vector<int> looks{0};
    // Starts with the hero's own face, which look 0 already shows. If that is face 10 and the
    // player has items with the faces 10, 12 and 12, only the first item with face 12 is added.
    std::vector<int> faces{PermanentDataUtil::GetFaceIdFromUnitId(m_unitId)};
    for (const int itemId : PermanentDataUtil::GetUnitSkins(m_unitId)) {
        if (m_changeType == ChangeType::Face) {
            const int face = PermanentDataUtil::GetFaceIdFromSkinItemId(m_unitId, itemId);
            // Items that the player lacks are skipped before their face is noted, so they can't
            // hide an owned item with the same face.
            if (!Mine().items->HasItemByItemId(itemId) || Contains(faces, face)) continue;
            faces.push_back(face);
        }
        looks.push_back(itemId);
    }
    return looks;
}

void PopupSkinItemInfo::ShowLooks() {
    const bool isFace = m_changeType != ChangeType::Skin, hasHero = Mine().units->HaveUnit(m_unitId);
    const int applied = GetAppliedLook();
    std::vector<SkinChoice> choices;
    // Look 0 has no item that could be owned, so having the hero counts instead.
    for (const int look : GetLooks())
        choices.push_back({.unitId = m_unitId,
                           .skinItemId = look,
                           .isFace = isFace,
                           .isOwned = look == 0 ? hasHero : Mine().items->HasItemByItemId(look),
                           .isApplied = look == applied,
                           .isSelected = look == m_skinItemId,
                           .onTap = {this, &PopupSkinItemInfo::SelectSkin}});
    if (auto* const grid = object().Find("Looks")->GetInChildren<UIReuseGrid>())
        grid->ChangeItem(std::move(choices));

    const auto show = [&](const char* place, int unitId, int skinItemId) {
        if (auto* const face = object().Find(place)->GetInChildren<UnitUI>(true))
            face->SetUnit(unitId, skinItemId);
    };
    // The left side shows the current portrait in the face modes, and the selected hero's present
    // clothes in Skin mode. There -1, for a hero the player doesn't have, becomes 0, the hero's
    // own look.
    show("Now", isFace ? m_face.unitId : m_unitId, isFace ? m_face.skinItemId : std::max(0, applied));
    show("Then", m_unitId, m_skinItemId);
    // A dark button still takes taps, and then says why the look can't be changed.
    const bool canChange = applied != m_skinItemId && hasHero &&
                           (m_skinItemId == 0 || Mine().items->HasItemByItemId(m_skinItemId));
    // canChange combines the same three conditions that Change checks. They have to stay alike, or
    // the button's shade would contradict what a tap does.
    Util::SetUISpriteColor(object().Find("Change"),
                           canChange ? engine::Color() : engine::Color{0.45f, 0.45f, 0.45f});
}

engine::Routine PopupSkinItemInfo::Change() {
    const bool isFace = m_changeType != ChangeType::Skin, isLeader = m_changeType == ChangeType::Leader;
    // Stays null for look 0, which needs no item. The check below therefore refuses only if an
    // item is selected but not held.
    const auto held = m_skinItemId != 0 ? Mine().items->GetItem(m_skinItemId) : nullptr;
    if (!Mine().units->HaveUnit(m_unitId)) {
        Refuse("등용하지 않은 장수입니다.");
        co_return;
    }
    if (m_skinItemId != 0 && !held) {
        Refuse("해당 외형을 보유하고 있지 않습니다.");
        co_return;
    }
    if (GetAppliedLook() == m_skinItemId) {
        Refuse(isFace ? "이미 적용 중인 초상화입니다." : "이미 적용 중인 외형입니다.");
        co_return;
    }
    // Set only by ChooseFace. The choice goes to the caller, no request is sent, and m_face isn't
    // touched.
    if (m_onChoose) {
        m_onChoose({m_unitId, m_skinItemId});
        ClosePanel();
        co_return;
    }
    // Leader sends the hero alone, without a look. Clothes are named by the srl of the held item
    // instead of its item id, with 0 for the hero's own look.
    const Reply reply =
        isLeader ? co_await HttpRequest::SendAndWait("/user/changeUserFace", {{"unit_id", m_unitId}})
        : isFace ? co_await HttpRequest::SendAndWait("/user/changeUserFace",
                                                     {{"unit_id", m_unitId}, {"skinitem_id", m_skinItemId}})
                 : co_await HttpRequest::SendAndWait(
                       "/unit/changeUnitSkin", {{"unitId", m_unitId}, {"skinItemSrl", held ? held->srl : 0}});
    // After a failed request the popup stays open with the same selection, and m_face still names
    // the old portrait.
    if (!reply.success()) co_return;
    if (!isFace) ShowOnMap(m_unitId);
    PanelUserInfo::RefreshUI();
    if (isLeader) {
        PanelPopupCenterText::Show("대표 장수 초상화가 변경되었습니다.", 2);
        ClosePanel();
        co_return;
    }
    // GetAppliedLook reads m_face for portraits, so it must be updated before UpdateUI, or the old
    // look would still be marked as applied.
    if (isFace) m_face = {m_unitId, m_skinItemId};
    UpdateUI();
    PanelPopupCenterText::Show(isFace ? "대표 초상화가 변경되었습니다." : "장수 외형이 변경되었습니다.", 2);
}

// ---- Rows

void SkinItemUnitList::UpdateData(const SkinUnitRow& entry) {
    const Unit* const unit = Rows<Unit>()[entry.unitId];
    const char* remark = "";
    const char* color = "[1DFF60FF]";
    // Portrait rows mark only the lord. In Skin mode, owning none of the hero's clothes is tested
    // first, so a hero who is also missing gets that remark and not the red one.
    if (entry.isFace) {
        if (Mine().info->IsKing(entry.unitId)) remark = "군주";
    } else if (std::ranges::none_of(PermanentDataUtil::GetUnitSkins(entry.unitId),
                                    [](int itemId) { return Mine().items->HasItemByItemId(itemId); })) {
        remark = "미획득";
    } else if (!Mine().units->HaveUnit(entry.unitId)) {
        remark = "미등용";
        color = "[FF5745FF]";
    }
    const Text name = unit ? unit->name : Text();
    // The remark is wrapped in colour tags, and [-] ends the colour. The lord's row reads as the
    // name followed by [1DFF60FF](군주)[-].
    Util::SetUILabel(object().Find("Name"),
                     *remark ? LocalizedText{"{0} {1}({2})[-]", name, color, remark} : LocalizedText(name));
    const auto hero = Mine().units->GetUserUnitFromID(entry.unitId);
    Util::SetUITexture(object().Find("Face"), SpritesLib::GetFaceTextureByUnitIdAndSkinItemId(
                                                  entry.unitId, hero ? hero->skinItemId : 0));
    Util::SetObjectVisible(object().Find("select"), entry.isSelected);
    // Cells are reused for other entries, so the old handler is replaced. Callback and id are
    // copied, because `entry` is only a reference for this call.
    Util::ReplaceButtonClick(&object(), {this, [onTap = entry.onTap, id = entry.unitId] { onTap(id); }});
}

void SkinItem::UpdateData(const SkinChoice& entry) {
    const auto part = [&](const char* name) { return object().Find(name); };
    const Item* const item = Rows<Item>()[entry.skinItemId];
    Util::SetObjectVisible(part("Image"), entry.isFace);
    Util::SetObjectVisible(part("Figure"), !entry.isFace);
    if (entry.isFace)
        Util::SetUITexture(part("Image"),
                           SpritesLib::GetFaceTextureByUnitIdAndSkinItemId(entry.unitId, entry.skinItemId));
    else if (auto* const figure = object().GetInChildren<UnitSpriteRotate>(true)) {
        // The hero's own look depends on the job level, so the real one is used if the player has
        // the hero. Clothes, and heroes whom the player lacks, are drawn with job level 1.
        const auto hero = entry.skinItemId == 0 ? Mine().units->GetUserUnitFromID(entry.unitId) : nullptr;
        figure->Show(LookOf(UserUnit({.id = entry.unitId,
                                      .jobLevel = hero ? hero->realJobLevel() : 1,
                                      .skinItemId = entry.skinItemId})));
    }
    // Look 0 stands for no item, so the label falls back to the text for the basic look.
    Util::SetUILabel(part("Name"), item ? item->name : "기본 외형");
    Util::SetObjectVisible(part("Dim"), !entry.isOwned);
    Util::SetObjectVisible(part("Applied"), entry.isApplied);
    Util::SetObjectVisible(part("Select"), entry.isSelected);
    Util::ReplaceButtonClick(&object(), {this, [onTap = entry.onTap, id = entry.skinItemId] { onTap(id); }});
}
