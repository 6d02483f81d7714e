/*
 * Runs a screen with two tabs, one for hiring and training kinds of soldiers and one that holds
 * the list of decks. SetSoldierList makes the cards once; after that SelectSoldier refreshes them
 * and ShowSoldierInfo fills the box beside them, both working from m_selectedSoldierId.
 * OnClickTraining hires a kind that is not owned yet and otherwise asks for a target level first.
 * Both ways go through payment and a request, and meet again in OnChanged, which redraws
 * everything from the player's data.
 */
#include "world/soldiers/panel_soldier_training.h"

#include "battle/hud/popup_skill_list.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sounds_lib.h"
#include "core/scene_util.h"
#include "data/level_util.h"
#include "data/tables/jobs.h"
#include "data/tables/soldiers.h"
#include "engine/device/sound.h"
#include "engine/widgets/grid.h"
#include "heroes/details/panel_unit_stat.h"
#include "heroes/details/popup_unit_history.h"
#include "net/http_request.h"
#include "net/plugin_manager.h"
#include "player/goods/goods.h"
#include "player/missions/user_achievements.h"
#include "player/my_user_data.h"
#include "player/units/user_soldiers.h"
#include "player/user_data_util.h"
#include "ui/construction.h"
#include "ui/effects.h"
#include "ui/popups/consuming_popups.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/price.h"
#include "ui/tooltips/icon_tooltips.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/zorvik_tab_buttons.h"
#include "ui/widgets/goods/goods_ui.h"
#include "ui/widgets/heroes/equip_ui.h"
#include "ui/widgets/heroes/stat_meters.h"
#include "ui/widgets/heroes/unit_common_profile.h"
#include "world/soldiers/panel_soldier_deck.h"
#include "world/soldiers/soldiers.h"

COMPONENT(PanelSoldierTraining)

using EnumData::GoodsType;

// The player's own level for this kind, read afresh on each call, so it is up to date after a
// training.
static int LevelOf(int soldierId) { return Mine().soldiers->GetUserSoldierLevel(soldierId); }

// Registers the private field and the click handlers under text names. The names are separate
// strings, so renaming a method in C++ does not change them. The base class adds its own entries
// first.
void PanelSoldierTraining::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Field("view", &PanelSoldierTraining::m_isView);
    type.Operation("OnClickTraining", &PanelSoldierTraining::OnClickTraining);
    type.Operation("ShowUnitSkills", &PanelSoldierTraining::ShowUnitSkills);
    type.Operation("ShowUnitHistoryPanel", &PanelSoldierTraining::ShowUnitHistoryPanel);
}

void PanelSoldierTraining::Show() {
    auto* const panel =
        Util::InstantiateOnUIRoot<PanelSoldierTraining>(PrefabsLib::GetPrefab("Prefabs/GUIPrefabs/UnitForm"));
    if (panel) panel->ShowPanel();
}

// The cards come first, since making them also chooses the selected kind that the info box needs.
// The tab handler is added before SelectTab, so that the opening tab goes through OnTabChanged as
// well.
void PanelSoldierTraining::ShowPanelImpl() {
    SetSoldierList();
    engine::Object* const strip = object().Find("Tabs");
    if (auto* const tabs = strip ? strip->Get<ZorvikTabButtons>() : nullptr) {
        tabs->OnTabChanged.Add({this, &PanelSoldierTraining::OnTabChanged});
        tabs->SelectTab(m_isView ? "Mercenary" : "DeckSetManage");
    }
}

// Each page object has the same name as its tab, so comparing names is enough to show one and hide
// the other.
void PanelSoldierTraining::OnTabChanged(ZorvikButton& tab) {
    for (const char* const page : {"Mercenary", "DeckSetManage"})
        Util::SetObjectVisible(object().Find(page), tab.object().name() == page);
    // Must follow the switch of pages, because ShowSoldierInfo returns at once while its box is
    // hidden.
    ShowSoldierInfo();
    engine::Object* const decks = object().Find("DeckSetManage");
    // The decks are built only when their page is in view, and anew each time it is opened, so
    // they reflect changes made on the other tab.
    if (auto* const list = decks ? decks->Get<PanelSoldierDeck>() : nullptr; list && decks->IsActive())
        list->SetDeckList(m_isView);
}

// ---- Kinds of soldiers

void PanelSoldierTraining::SetSoldierList() {
    // Makes one card for each kind in the table, named after its id so that SelectSoldier can find
    // it again. The cards are left without content here; the call at the end fills them.
    engine::Object* const grid = object().Find("Mercenary/List/Scroll View/Grid");
    if (!grid) return;
    for (const Soldier& soldier : Rows<Soldier>()) {
        engine::Object* const card =
            Util::InstantiateOn(PrefabsLib::GetPrefab("Prefabs/Soldiers/SoldierCard"), grid,
                                {.targetName = std::to_string(soldier.id)});
        Util::SetButtonClick(card, {this, [this, id = soldier.id] { SelectSoldier(id); }});
        // 0 means that nothing is selected yet, so the first kind in the table becomes the
        // selection.
        if (m_selectedSoldierId == 0) m_selectedSoldierId = soldier.id;
    }
    if (auto* const cards = grid->Get<engine::Grid>()) cards->Reposition();
    SelectSoldier(m_selectedSoldierId);
}

void PanelSoldierTraining::SelectSoldier(int soldierId) {
    // Compared before the field is overwritten. Calls that only redraw pass the id already
    // selected, and so make no sound.
    if (soldierId != m_selectedSoldierId)
        engine::SoundManager::PlaySE(SoundsLib::GetAudioClip("SE/SE_Select"));
    m_selectedSoldierId = soldierId;
    // Goes over all cards, not just the old and new selection, because this is also how a changed
    // level or a newly hired kind becomes visible.
    for (const Soldier& soldier : Rows<Soldier>()) {
        engine::Object* const card =
            object().Find("Mercenary/List/Scroll View/Grid/" + std::to_string(soldier.id));
        if (!card) continue;
        const int level = LevelOf(soldier.id);
        const bool isOwned = Soldiers::IsOwned(soldier.id);
        Soldiers::Show(card, soldier.id, level);
        Util::SetObjectVisible(card->Find("Select"), soldier.id == soldierId);
        Util::SetObjectVisible(card->Find("NeedSearch"), !isOwned);
        // At most one of the three marks shows. A kind not owned has NeedSearch, an owned one at
        // the highest level has MaxLevel, and LimitRank is left for owned kinds that are stopped
        // below that level.
        const bool isMax = Soldiers::IsMaxLevel(level);
        Util::SetObjectVisible(card->Find("MaxLevel"), isOwned && isMax);
        Util::SetObjectVisible(card->Find("LimitRank"), isOwned && !isMax && Soldiers::IsLimitLevel(level));
    }
    ShowSoldierInfo();
}

// Fills the box for the selected kind: profile, meters, equipment, job ranges, and the button to
// hire or train with its price. Widgets that the box does not contain are skipped.
void PanelSoldierTraining::ShowSoldierInfo() {
    const Soldier* const soldier = Rows<Soldier>()[m_selectedSoldierId];
    engine::Object* const box = object().Find("Mercenary/RightBox");
    if (!soldier || !box || !box->IsActive()) return;  // meters can only run while the box is visible
    const int level = LevelOf(soldier->id);
    // Kept in m_selected for the skill and history popups, which are opened later from their own
    // buttons.
    const auto unit = m_selected = Soldiers::MakeUnit(*soldier, level);
    if (auto* const profile = box->GetInChildren<UnitCommonProfile>()) profile->UpdateUIBySoldier(*unit);
    if (auto* const points = box->GetInChildren<UnitStatMeter>())
        points->SetDataExceptExp(unit->maxRes(), unit->res());
    if (auto* const stats = box->GetInChildren<TroopsStatMeter>())
        stats->SetStats(unit->troopStatWithoutBuff(), {});
    if (auto* const equip = box->GetInChildren<EquipUI>()) {
        // The equipment shown is derived from the unit's id and level, not from items the player
        // has put on.
        const auto [weapon, armor, kit] = UserDataUtil::MakeAutoEquipItem(soldier->unitId, level);
        equip->SetSoldierEquips(unit, weapon, armor, kit);
        // The handler holds its own shared pointer, so the tooltip's unit stays alive and
        // unchanged after another kind is selected.
        equip->SetOnClickHandler([unit](ItemUI& icon) { IconTooltip::Show(icon, unit); });
    }
    ShowJobRanges(*box, unit->jobID());
    // The button is disabled both when the job type has no entry and when its list of skills is
    // empty.
    const GetSkill* const skills = Rows<GetSkill>()[unit->jobType()];
    Util::SetButtonEnable(box->Find("BtnArtifice"), skills && !skills->skillId.empty());

    const bool isOwned = Soldiers::IsOwned(soldier->id);
    // An empty text means that nothing stands in the way. Further down it decides between the
    // button and the lock, which are never visible together, and the lock shows the text as the
    // reason.
    const LocalizedText refusal =
        isOwned ? Soldiers::WhyNotTrained(level) : Soldiers::WhyNotRecruited(*soldier);
    // Ownership decides both currency and amount: an owned kind costs one step of training, for
    // example from level 10 to 11, and any other kind its hiring price.
    const GoodsType goods{isOwned ? soldier->upType : soldier->getType};
    const Price price(goods,
                      isOwned ? Soldiers::GetTrainingCost(*soldier, level, level + 1) : soldier->getValue);
    if (auto* const owned = Util::GetSpecificComponent<GoodsUI>(&object(), "Mercenary/Owned")) {
        // The currency can differ between kinds and between hiring and training, so the display of
        // owned goods is switched along with the price.
        owned->SetType(goods);
        owned->InitValue(Util::GetOwnedGoods(goods));
    }
    Util::SetUILabel(box->Find("BtnMercenary/Label"), isOwned ? "훈련" : "모병");
    price.Show(box->Find("BtnMercenary/Icon"));
    Util::SetObjectVisible(box->Find("BtnMercenary"), refusal.IsEmpty());
    Util::SetObjectVisible(box->Find("Lock"), !refusal.IsEmpty());
    Util::SetUILabel(box->Find("Lock/Label"), refusal);
}

void PanelSoldierTraining::ShowUnitSkills() { PopupSkillList::Show(m_selected, nullptr); }
void PanelSoldierTraining::ShowUnitHistoryPanel() { PopupUnitHistory::Show(m_selected); }

// ---- Hiring and training

void PanelSoldierTraining::OnClickTraining() {
    // Ignores clicks while a hiring or training request is still under way.
    if (m_request.IsRunning()) return;
    if (Soldiers::IsOwned(m_selectedSoldierId))
        ChooseLevel();
    else
        m_request = StartRoutine(RequestRecruitSoldier());
}

// The common end of hiring and training, called only after a successful reply. The tracked cost is
// what the server reports, not the price on the button; a reply without these values counts as no
// goods and 0.
void PanelSoldierTraining::OnChanged(std::string_view cause, const Reply& reply) {
    SelectSoldier(m_selectedSoldierId);
    PluginManager::TrackCommodity(reply.body().Get("costType", GoodsType::None), cause,
                                  reply.body().Get("costs", 0), true);
    Util::PlayOnUIRoot(PrefabsLib::unitTrainingLevUpEffect());
    engine::SoundManager::PlaySE(SoundsLib::m_audioclip_m_clear());
}

engine::Routine PanelSoldierTraining::RequestRecruitSoldier() {
    const Soldier* const soldier = Rows<Soldier>()[m_selectedSoldierId];
    // An unknown id ends the routine before the popup is opened. The soldier is held in a local
    // across both waits, so selecting another card meanwhile does not change who is hired.
    if (!soldier || !co_await ConsumingGoodsPopupController::WaitForPayment(
                        {.title = "용병(메뉴)",
                         .text = {"{0}을(를) 모병합니다.", soldier->name},
                         .button = "모병",
                         .onIfHarvest = {this, &PanelSoldierTraining::ShowSoldierInfo}},
                        {{GoodsType{soldier->getType}, soldier->getValue}}))
        co_return;
    const Reply reply =
        co_await HttpRequest::SendAndWait("/soldier/SoldierRecruit", {{"soldierId", soldier->id}});
    if (reply.success()) OnChanged("용병 모병", reply);
}

// Asks for the target level with a slider. Nothing opens for an unknown kind or one already at the
// highest level, as the slider would have no level left to offer.
void PanelSoldierTraining::ChooseLevel() {
    const Soldier* const soldier = Rows<Soldier>()[m_selectedSoldierId];
    const int level = LevelOf(m_selectedSoldierId);
    constexpr int highest = LevelUtil::highestSoldierLevel;
    auto* const popup = soldier && level < highest ? PanelPopup2Buttons::CreateInstance() : nullptr;
    if (!popup) return;
    popup->SetTitle("용병(메뉴)");
    popup->SetPurchase("훈련", {GoodsType{soldier->upType}, 0});
    // Shared between the slider's handler and the purchase handler, which both run after this
    // method has returned. It starts one level up, so buying without touching the slider trains a
    // single level.
    const auto chosen = std::make_shared<int>(level + 1);
    popup->OnSlider.Add({popup, [chosen](int target) { *chosen = target; }});
    // From level 10 the slider runs from 11 to the highest level. A target of 13 is priced as the
    // whole way from 10 to 13, not as the last step alone.
    popup->SetSlider(
        {.min = level + 1, .max = highest, .value = level + 1, .scaleMin = 1}, GoodsType{soldier->upType},
        {popup, [soldier, level](int target) { return Soldiers::GetTrainingCost(*soldier, level, target); }},
        {"{0}을(를) 훈련시킵니다.", soldier->name});
    popup->OnPurchase.Add(
        {this, [this, chosen] { m_request = StartRoutine(RequestTrainingSoldier(*chosen)); }});
    popup->ShowPanel();
}

// Takes the level to reach, not the number of levels to add. The cost is worked out again from the
// present level, and a second popup confirms target and price.
engine::Routine PanelSoldierTraining::RequestTrainingSoldier(int level) {
    const Soldier* const soldier = Rows<Soldier>()[m_selectedSoldierId];
    const int cost = Soldiers::GetTrainingCost(*soldier, LevelOf(soldier->id), level);
    const bool isPaid = co_await ConsumingGoodsPopupController::WaitForPayment(
        {.title = "용병(메뉴)",
         .text = {"{0}을(를) 'LV.{1}'으로 훈련시킵니다.", soldier->name, level},
         .button = "훈련",
         .onIfHarvest = {this, &PanelSoldierTraining::ShowSoldierInfo}},
        {{GoodsType{soldier->upType}, cost}});
    if (!isPaid) co_return;
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/soldier/SoldierTraining", {{"soldierId", soldier->id}, {"soldierLevel", level}});
    if (!reply.success()) {
        // The server can still refuse because of the player's rank. The rank is asked for the
        // level below the target, the one the last step starts from: 12 for a target of 13. Other
        // errors show no message here.
        if (reply.errorType() == "not enough lord level")
            PanelPopupCenterText::Show(
                {"군주랭크 {0}이상 필요.", Soldiers::GetNextRankForTraining(level - 1)}, 2);
        co_return;
    }
    OnChanged("용병 훈련", reply);
    // Comes after OnChanged and only for training; hiring does not refresh recon.
    Soldiers::RefreshRecon();
    // The last argument is 1 however many levels were gained in this training.
    Mine().achievements->OnUpdateAchievement(EnumData::AchievementCheckType::DO_SOLDIER_UPGRADE, 0, 1);
}
