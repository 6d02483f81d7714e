/*
 * Holds the rules that the arena's screens share: what follows a refusal of the server, when a run
 * is over, how heroes and enemies are prepared for battle, and how passives, boxes and faces are
 * drawn. The records of the run are read from Mine(), its playable heroes from ArenaOwnData, and
 * the enemies are built into EnemyData. Many functions begin with the current run or level, which
 * may be absent, and answer with false, 0 or an empty list then. Heroes of both sides get their
 * level through DictateLevel, which has to come after their equipment is in place.
 */
#include "pvp/arena/arena_util.h"

#include "battle/units/troop_man.h"
#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "core/loaded_scene_check_util.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sprites_lib.h"
#include "core/restart.h"
#include "core/scene_util.h"
#include "core/zorvik_load_indicator.h"
#include "data/job_util.h"
#include "data/level_util.h"
#include "data/passive_util.h"
#include "data/tables/arena.h"
#include "data/tables/items.h"
#include "data/tables/passives.h"
#include "data/tables/rewards.h"
#include "data/tables/time_boxes.h"
#include "data/tables/units.h"
#include "net/http_request.h"
#include "player/contests/arena_own_data.h"
#include "player/contests/user_arena_units.h"
#include "player/contests/user_arenas.h"
#include "player/goods/goods.h"
#include "player/my_user_data.h"
#include "player/user_data_set.h"
#include "player/user_data_util.h"
#include "player/user_info.h"
#include "pvp/arena/arena_synergy.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/tooltips/tooltip.h"
#include "ui/widget_util.h"
#include "ui/widgets/heroes/special_state_ui.h"

using EnumData::ArenaGloalPassiveType;
using EnumData::ArenaPassiveType;
using EnumData::ArenaState;

// ---- Replies of the server

// The run's heroes are made anew for the next visit, because their skins can change meanwhile.
static const bool endsWithTheVisit = Steps<SceneStep>::Fill(SceneStep::leaveArena, [] {
    // The heroes survive a change between the arena and its own battles. Going to any other scene
    // drops them, unless a battle map is still reported as loaded.
    const std::string& to = ZorvikLoadIndicator::ActiveSceneName;
    const bool staysIn = to == "Arena" || (to == "BattleMap" && TheBattle().isArenaMode());
    // hasInstance is asked first so that instance() is not called when there are no heroes to
    // drop.
    if (ArenaOwnData::hasInstance() && !staysIn && !LoadedSceneCheckUtil::isBattleMap())
        UserDataSet::instance().Unregister(ArenaOwnData::instance());
});
void ArenaUtil::LeaveArena() { ZorvikLoadIndicator::instance().LoadScene("WorldMap"); }

// Returns true only if the request succeeded and the packet does not deny it; a packet without
// "success" counts as accepted. After false the caller should just stop, since any message or
// change of scene has been started here. isEntering means that there is no arena screen to stay
// on.
bool ArenaUtil::CheckHttpResponse(const Reply& reply, bool isEntering) {
    if (reply.success() && reply.packet().Get("success", true)) return true;
    // No refusal is shown for a missing or dropped reply. The player stays where they are, or goes
    // back to the map when entering.
    if (!reply || reply.wasDropped()) {
        if (isEntering) LeaveArena();
        return false;
    }
    enum class Then { stay, leave, restart };
    // An entry with just an error and a text leaves the arena under the usual title. Refusals that
    // the player can get over on the same screen must say stay.
    struct Refusal {
        std::string_view errorType;
        LocalizedText text;
        Then then = Then::leave;
        const char* title = "알림";
    };
    const auto gold = Util::GetGoodsTypeName(EnumData::GoodsType::Gold);
    // The table is local because some of its texts are composed with values, such as the name of
    // gold. Errors are compared exactly, including upper and lower case.
    const Refusal refusals[] = {
        {"disabled", "사용할 수 없습니다.", Then::stay},
        {"lackGold", {"{0}이(가) 부족합니다.", gold}, Then::stay},
        {"alreadyOpen", "이미 활성화되었습니다."},
        {"noTicket", "입장권이 부족하여 게임을 재실행합니다.", Then::restart},
        {"invalidPreset", "데이터 오류 (Preset)."},
        {"invalidTheme", "데이터 오류 (Theme)."},
        {"invalidStage", "데이터 오류 (Stage)."},
        {"InvalidSupplyOrder", "보급품이 누락되었습니다."},
        {"invalidSupply", "보급 데이터 오류."},
        {"invalidLevels", "데이터 오류 (Level)."},
        {"lockedTreasure", "잠긴 보물입니다.", Then::stay},
        {"overBattleCnt", "전투 가능 횟수를 초과하였습니다."},
        {"overRefreshCnt", "더 이상 교체할 수 없습니다.", Then::stay, "새로고침 불가"},
        {"alreadyClosed", "이미 종료되었습니다."},
        {"alreadyReceived", "이미 수령하였습니다."},
        {"invalidUnitGroup", "데이터 오류 (Unit Group)"},
        {"tooManyLockRecord",
         {"더 이상 기록 보관실에 추가할 수 없습니다. 최대 {0}개까지 기록을 보관할 수 있습니다.",
          ClientConst::ArenaTotalLockRecordNum},
         Then::stay,
         "기록 보관 불가"},
        {"timeBoxStatusError", "상자 오류"},
        {"timeBoxExpireDateError", "상자 오류"},
        {"cantExpireBox",
         "기존에 보유한 상자보다 높은 등급의 상자로만 교체할 수 있습니다. 전략 지도로 돌아갑니다."},
        {"invalidScenario", {"{0}(ArenaScenario)", LocalizedText("알 수 없는 에러").Build()}},
        {"alreadyPurchased", "이미 구매하였습니다."},
        {"notPurchased", "구매가 필요한 기능입니다."},
        {"alreadySelectScenario", "이미 이야기가 선택되었습니다."},
        {"notOpenShop", "호송마차가 열리지 않았습니다."},
        {"alreadyDecidedShopItems", "호송마차 물품을 받아오지 못했습니다. 전략 지도로 돌아갑니다."},
        {"invalidShopItemNum", "데이터 오류 (Shop item num).", Then::stay},
        {"invalidShopItem", "데이터 오류 (Shop item).", Then::stay},
        {"lackMoney", "무장전 주화가 부족합니다.", Then::stay, "무장전 주화 부족"},
        {"differentArena", "무장전 정보가 다릅니다.", Then::stay},
        {"invalidPromotion", "데이터 오류 (Promotion).", Then::stay}};
    // An empty error becomes "unknown". Like other errors that are not in the table, it is shown
    // as it is and leads out of the arena.
    const std::string errorType = reply.errorType().empty() ? "unknown" : reply.errorType();
    const auto known = std::ranges::find(refusals, errorType, &Refusal::errorType);
    const bool isKnown = known != std::end(refusals);
    const Then usual = isKnown ? known->then : Then::leave;
    // "lackMoney", for example, normally leaves the player on the screen, but leads back to the
    // map while entering. A restart stays a restart.
    const Then then = isEntering && usual == Then::stay ? Then::leave : usual;
    PanelPopup1BtnConfirm::ShowPopup(
        isKnown ? known->title : "알림", isKnown ? known->text : LocalizedText("{0}", errorType),
        {.onConfirm = then == Then::stay      ? engine::Callback<void()>()
                      : then == Then::restart ? engine::Callback<void()>(Util::Restart)
                                              : engine::Callback<void()>(LeaveArena)});
    return false;
}

// Tells whether the run has ended, and reports a lost run to the server on the way. It is a
// coroutine, so the caller has to await it; the records are examined before the request is sent.
engine::RoutineOf<ArenaUtil::RunEnd> ArenaUtil::CheckEndArena() {
    const auto run = Mine().userArenas->GetCurrentArenaInfo();
    if (!run) co_return RunEnd::over;
    // This must be tested before the general check for Open, which would report the closing as an
    // ordinary end.
    if (run->state == ArenaState::ClosedByAdmin) co_return RunEnd::closedByAdmin;
    if (run->state != ArenaState::Open) co_return RunEnd::over;
    // A run is lost if a level up to the current one was fought but not cleared. With curLevel 3,
    // a level 2 that has battleCnt 1 and no clear is enough; level 4 is not considered.
    const bool isLost = std::ranges::any_of(*Mine().userArenaLevels, [&](const auto& level) {
        return level->level > 0 && level->level <= run->curLevel && level->battleCnt > 0 && !level->clear;
    });
    if (!isLost) co_return RunEnd::none;
    const Reply reply =
        co_await HttpRequest::SendAndWait("/arena/giveUp", {{"state", ToInt(ArenaState::Fail)}});
    // If the server doesn't accept the request, the run is not reported as over. While the records
    // stay as they are, the next call finds the lost level again and repeats the request.
    co_return CheckHttpResponse(reply) ? RunEnd::over : RunEnd::none;
}

static bool HasCoins(int cost) {
    // Without a run the answer is false, even for a cost of 0.
    const auto run = Mine().userArenas->GetCurrentArenaInfo();
    return run && run->coin >= cost;
}
// Use this at the moment of buying, since it opens a popup if the coins fall short. CoinColor
// makes the same comparison without a message.
bool ArenaUtil::CheckCoins(int cost) {
    const bool isEnough = HasCoins(cost);
    if (!isEnough) PanelPopup1BtnConfirm::ShowPopup("무장전 주화 부족", "무장전 주화가 부족합니다.");
    return isEnough;
}
engine::Color ArenaUtil::CoinColor(int cost) {
    return HasCoins(cost) ? engine::Color() : engine::Color{1, 0.35f, 0.3f};
}

bool ArenaUtil::CheckNeedDecideScenario() {
    // A scenario below 1 means that none has been chosen yet. Without a run there is nothing to
    // decide.
    const auto run = Mine().userArenas->GetCurrentArenaInfo();
    return run && run->scenario < 1;
}
bool ArenaUtil::CheckNeedDecideSupply() {
    const auto level = Mine().userArenas->GetCurrentArenaLevel();
    // A value that is not an array counts as empty. With 3 entries in supplyList and 2 in
    // decideList a decision is due; with 3 in both it is not.
    const auto count = [](const json::value& list) { return list.is_array() ? list.get_array().size() : 0; };
    return level && count(level->decideList) < count(level->supplyList);
}

// The records are only marked as deleted and stay in their containers, so code that goes through
// these must heed the mark.
void ArenaUtil::ResetPrevUnits() {
    const auto forget = [](const auto& records) {
        for (const auto& record : records) record->deleted = true;
    };
    forget(*Mine().userArenaUnits);
    forget(*Mine().userArenaTreasures);
    forget(*Mine().userArenaPassives);
}

// ---- Heroes and enemies

void ArenaUtil::DictateLevel(UserUnit& hero, int unitLevel) {
    // The order matters: the level mode and the experience of the pieces are set first, and
    // SetStat then works with both. Pieces that are put on afterwards are not covered.
    hero.SetCustomLevelMode(unitLevel);
    using enum UserUnit::EquipSlot;
    // Weapon and armor get the experience that belongs to their own maximum level, whatever
    // unitLevel is. Empty slots are passed over.
    for (const auto& [slot, expSumOf] :
         {std::pair(Weapon, &LevelUtil::GetWeaponExpSum), {Armor, &LevelUtil::GetArmorExpSum}})
        if (const auto& item = hero.GetEquipment(slot); item && item->id != 0)
            hero.SetPieceExp(slot, expSumOf(item->itemInfo->maxLv));
    hero.SetStat(true);
}

// Builds the enemy side of a level from scratch. It needs the level's row and its formation;
// without either, the former enemy stays as it is.
void ArenaUtil::SetEnemyNpcUnits(const UserArenaLevel& level) {
    const ArenaLevel* const row = level.GetPd();
    const ArenaNPCFormation* const formation = level.GetNpcFormationPd();
    if (!row || !formation) return;
    // The former enemy is unregistered first so that its units do not mix with the new ones. The
    // instance must be fetched again afterwards, because the old pointer no longer stands for the
    // current enemy.
    if (NPCData* const former = EnemyData::instance()) UserDataSet::instance().Unregister(*former);
    NPCData* const enemy = EnemyData::instance();
    // Entry i of the group belongs to setting i of the formation, so both lists must have the same
    // length. The former enemy is already gone when this check fails.
    if (!enemy || level.npcGroup.size() != static_cast<std::size_t>(formation->npcSetting.size())) return;
    enemy->info->nationName = LocalizedText(row->name).Build();
    enemy->info->FaceUnitID = GetEnemyFaceUnitId(level.level);
    for (std::size_t i = 0; i < level.npcGroup.size(); ++i) {
        const ArenaUnitEntry& entry = level.npcGroup[i];
        // An empty or unknown entry is skipped while i moves on, which keeps the later entries
        // matched with their settings.
        if (entry.unitId < 1 || !Rows<Unit>()[entry.unitId]) continue;
        // AddNewUserUnit returns the key of the new record, which is then used to get the unit
        // itself.
        const std::shared_ptr<UserUnit> unit = (*enemy->units)[UserDataUtil::AddNewUserUnit(
            *enemy->units, enemy->info->uid, entry.unitId, "", 1, 1, 0)];
        using enum UserUnit::EquipSlot;
        // The treasures are created among the enemy's own items, not the player's. An id of 0
        // leaves the slot empty.
        for (const auto& [slot, itemId] : {std::pair(WeaponTreasure, entry.weaponId),
                                           {ArmorTreasure, entry.armorId},
                                           {KitTreasure, entry.kitId}})
            if (itemId > 0)
                unit->SetEquippedTreasure(slot, UserDataUtil::MakeNewEquipable(*enemy->items, itemId, 1));
        // The passives of the setting become actions of the unit; a passive for which none can be
        // made is left out.
        if (const ArenaNPCSetting* const setting =
                Rows<ArenaNPCSetting>()[formation->npcSetting[static_cast<int>(i)]])
            for (const int passive : setting->passive)
                if (auto made =
                        SpActionBase::CreateFromArenaPassiveList(*unit, passive, SpActionBase::Origin::Arena))
                    unit->AddSpAction(std::move(made));
        // This comes last because it ends with SetStat, which should find the treasures and
        // passives in place.
        DictateLevel(*unit, row->unitLevel);
    }
}

void ArenaUtil::SetOwnUnitLevel(int unitLevel) {
    for (const auto& unit : *ArenaOwnData::instance().units) DictateLevel(*unit, unitLevel);
}

// Returns the enemies' unit ids sorted by the order of their settings, with 0 in places that none
// has claimed. The order counts from 1: if the first entry has order 3, its unit goes to index 2.
// The result is empty if there is no formation or the group does not have ArenaBattleUnitNum
// entries.
std::vector<int> ArenaUtil::GetEnemyNpcUnitIdOrder() {
    const auto level = Mine().userArenas->GetCurrentArenaLevel();
    const ArenaNPCFormation* const formation = level ? level->GetNpcFormationPd() : nullptr;
    std::vector<int> order(ClientConst::ArenaBattleUnitNum);
    // A missing level also leaves the formation null, so the first test protects the access to
    // level in the second.
    if (!formation || level->npcGroup.size() != order.size()) return {};
    for (int i = 0; i < std::min(formation->npcSetting.size(), static_cast<int>(order.size())); ++i) {
        const ArenaNPCSetting* const setting = Rows<ArenaNPCSetting>()[formation->npcSetting[i]];
        if (!setting || setting->order < 1 || setting->order > static_cast<int>(order.size())) continue;
        int& place = order[static_cast<std::size_t>(setting->order - 1)];
        // If two settings claim the same order, the first one keeps the place.
        if (place == 0) place = level->npcGroup[static_cast<std::size_t>(i)].unitId;
    }
    return order;
}

// Numbers the units of both sides by their starting row, counted from the smallest row in use.
// Rows 4, 6 and 5 give the indexes 0, 2 and 1, and units that start on the same row share an
// index.
void ArenaUtil::UpdateUnitsBfIndex() {
    using Zorvik::UnitSide;
    std::vector<UnitData*> units = TroopMan::instance().GetUnitsBySide(UnitSide::OWN);
    std::ranges::copy(TroopMan::instance().GetUnitsBySide(UnitSide::ENEMY), std::back_inserter(units));
    const auto row = [](const UnitData* unit) {
        return unit->specificCounts[static_cast<std::size_t>(UnitData::SpecificCount::StartPosY)];
    };
    const auto first = std::ranges::min_element(units, {}, row);
    // Without units there is no smallest row, and the end iterator must not be read.
    if (first == units.end()) return;
    const int top = row(*first);
    for (UnitData* const unit : units) unit->bfIndex = row(unit) - top;
}

// The stage of a level. In a run that the server has closed, stageId can be the id of a theme instead.
static const ArenaStage* StageOf(const UserArenaLevel& level) {
    if (const ArenaStage* const stage = level.GetStagePd()) return stage;
    const auto run = Mine().userArenas->GetCurrentArenaInfo();
    // The id is read as a theme only in these two states. In an open run a missing stage stays
    // missing, as the number could match an unrelated theme.
    const bool isClosed =
        run && (run->state == ArenaState::ClosedByAdmin || run->state == ArenaState::ConfirmClosedByUser);
    const ArenaTheme* const theme = isClosed ? Rows<ArenaTheme>()[level.stageId] : nullptr;
    // Levels count from 1 and the stages of a theme from 0, so level 1 takes the first stage. A
    // level beyond the list gets the id 0.
    return theme ? Rows<ArenaStage>()[theme->stage.Get(level.level - 1, 0)] : nullptr;
}
// The stage names its leader by an index into the enemy group, not by a unit id. Returns 0 if the
// level or stage is missing or the index lies outside the group.
int ArenaUtil::GetEnemyFaceUnitId(int number) {
    const auto& level = (*Mine().userArenaLevels)[number];
    const ArenaStage* const stage = level ? StageOf(*level) : nullptr;
    if (!stage || stage->enemyFace < 0 || stage->enemyFace >= static_cast<int>(level->npcGroup.size()))
        return 0;
    return level->npcGroup[static_cast<std::size_t>(stage->enemyFace)].unitId;
}

std::vector<const ArenaSynergyList*> ArenaUtil::GetPickedSynergies() {
    // One entry is added for each hero, with repeats, since the number of heroes of a type decides
    // which levels are reached.
    std::vector<int> types;
    for (const UserUnit* const hero : TheBattle().GetPickedUserUnits())
        types.push_back(hero->unitSynergyType());
    return PermanentDataUtil::GetUnitSynergy(types);
}

// One match is enough: the mark for everybody, the job style of the hero, or the synergy type.
// PopupArenaSynergyInfo lists the targets by the same fields.
bool ArenaUtil::CheckApplySynergy(const UserUnit& unit, const ArenaSynergyList& synergy) {
    constexpr int all = 99;
    return synergy.jobStyleTarget.Contains(all) || synergy.jobStyleTarget.Contains(ToInt(unit.jobStyle())) ||
           synergy.synergyTarget.Contains(unit.unitSynergyType());
}

// Asks before a treasure is bound to a hero for good. The question comes only for a treasure with
// the state Lock that has no owner yet; otherwise equip runs at once, also if the treasure is
// unknown. When the popup can't be created, equip is not called.
void ArenaUtil::CheckLockItemEquip(std::uint64_t treasureSrl, engine::Callback<void()> equip) {
    const auto& treasure = (*Mine().userArenaTreasures)[treasureSrl];
    if (!treasure || treasure->lockState != EnumData::ArenaLockState::Lock || treasure->ownerUnit != 0)
        return equip();
    auto* const popup = PanelPopup2Buttons::CreateInstance();
    if (!popup) return;
    popup->SetTitle("귀속 보물");
    popup->SetLabel2(
        "해당 보물을 착용할 경우, 해당 장수에게 귀속되어 다른 장수가 착용할 수 없는 상태가 됩니다.");
    popup->SetYes("착용");
    // From here on the popup holds the action, and it runs only if the player agrees.
    popup->OnYes.Add(std::move(equip));
    popup->ShowPanel();
}

// ---- Widgets of several screens

// The side that a passive of the stage concerns, and how its icon shows that.
struct Reach {
    LocalizedText desc = {};
    // None leaves it to ShowPassive to decide by the sign of the value.
    ArenaPassiveType kind = ArenaPassiveType::None;
    // Null means that the slot of the icon keeps its sprite.
    const char* frame = nullptr;
};
static Reach ReachOf(ArenaGloalPassiveType type) {
    switch (type) {
        case ArenaGloalPassiveType::All:
            // A passive for both sides gets a prefix, but neither a kind nor a frame of its own.
            return {.desc = "전체: "};
        case ArenaGloalPassiveType::Own:
            return {"[19FF18]아군만:[-] ", ArenaPassiveType::Own, "itembox_green_n"};
        case ArenaGloalPassiveType::Enemy:
            return {"[FF0000]적군만:[-] ", ArenaPassiveType::Enemy, "itembox_treasure6_n"};
        default:
            return {};
    }
}

void ArenaUtil::SetGlobalPassiveUI(engine::Object* list, const ArenaStage& stage) {
    if (!list) return;
    // Passives and their types are parallel lists, and only complete pairs are shown: 3 passives
    // with 2 types give 2 entries.
    const int count = std::min(stage.globalPassive.size(), stage.globalPassiveType.size());
    for (int i = 0; i < list->childCount(); ++i) {
        engine::Object& place = *list->Child(i);
        const ArenaPassiveList* const row =
            i < count ? Rows<ArenaPassiveList>()[stage.globalPassive[i]] : nullptr;
        // Places past the end get the type 0 and a null row, which hides them.
        const ArenaGloalPassiveType reach{i < count ? stage.globalPassiveType[i] : 0};
        // An icon is returned only if the row exists, so it can be dereferenced here.
        if (ShowPassive(place, row, reach))
            Util::SetUILabel(place.Find("Desc"), {"{0}{1}", ReachOf(reach).desc.Build(),
                                                  Util::GetPassiveDesc(Util::InUse(*row)).Build()});
    }
}

// Fills a place with a passive and returns its icon, or switches the place off and returns null.
// Callers rely on this both to clear spare places and to know that the row is usable.
PassiveUI* ArenaUtil::ShowPassive(engine::Object& place, const ArenaPassiveList* row,
                                  ArenaGloalPassiveType type) {
    auto* const icon = place.GetInChildren<PassiveUI>(true);
    const Passive* const passive = row ? Rows<Passive>()[row->passive] : nullptr;
    place.SetActive(passive && icon);
    if (!passive || !icon) return nullptr;
    icon->SetPassive(passive, row->value);
    const Reach reach = ReachOf(type);
    if (reach.frame) Util::SetUISprite(icon->object().Find("Slot"), reach.frame);
    // The handler runs long after this call. It copies the reach but keeps the pointer to the row,
    // so the table must stay loaded as long as the icon can be tapped.
    icon->OnClickCallback = [row, reach](SpecialStateUI&) {
        auto* const tooltip =
            Util::InstantiateOnUIRoot<TooltipContentsGenerator>(PrefabsLib::passiveTooltip());
        if (!tooltip) return;
        tooltip->ShowPanel();
        // A value of -10 is shown as a handicap if the passive names no single side. For Own and
        // Enemy the side decides, whatever the sign.
        tooltip->UpdateArenaPassiveTooltip(
            *row, reach.desc,
            reach.kind == ArenaPassiveType::None && row->value < 0 ? ArenaPassiveType::Handicap : reach.kind);
    };
    return icon;
}
// This version is for passives that have no ArenaPassiveList row, such as those of a treasure. The
// handler keeps copies of the two numbers, so it doesn't depend on the caller's data.
void ArenaUtil::ShowPassive(PassiveUI& icon, int passiveId, int value) {
    icon.SetPassive(Rows<Passive>()[passiveId], value);
    icon.OnClickCallback = [passiveId, value](SpecialStateUI&) {
        Util::ShowTooltip(PrefabsLib::passiveTooltip(), {.type = TooltipSubject::Type::Passive,
                                                         .id = passiveId,
                                                         .passive = {.passiveId = passiveId, .val = value}});
    };
}

// The box is found through the reward, its set and the first box of that set. If one of these
// links is missing, the whole widget is hidden.
void ArenaUtil::UpdateRewardTimeBoxUI(engine::Object* box, int rewardId) {
    const Reward* const reward = Rows<Reward>()[rewardId];
    const SetTimeBox* const set = reward ? Rows<SetTimeBox>()[reward->setTimeBox] : nullptr;
    const TimeBox* const row = set && !set->timeBox.empty() ? Rows<TimeBox>()[set->timeBox[0]] : nullptr;
    Util::SetObjectVisible(box, row != nullptr);
    if (!box || !row) return;
    Util::SetUITexture(box->Find("BoxImage"), SpritesLib::GetCompetitionBoxTexture(row->icon));
    Util::SetUILabel(box->Find("BoxName"), row->name);
}

// Goes through the places of the widget: ids beyond them are not shown, and places without a unit
// lose their face, name and type.
void ArenaUtil::ShowFaces(engine::Object* faces, std::span<const int> unitIds, bool areEnemies) {
    for (int i = 0; faces && i < faces->childCount(); ++i) {
        engine::Object& place = *faces->Child(i);
        const Unit* const unit = i < static_cast<int>(unitIds.size())
                                     ? Rows<Unit>()[unitIds[static_cast<std::size_t>(i)]]
                                     : nullptr;
        Util::SetObjectVisible(place.Find("Face"), unit != nullptr);
        Util::SetUILabel(place.Find("Name"), unit ? unit->name : Text());
        if (auto* const kind = Util::GetSpecificComponent<ArenaSynergyTypeUI>(&place, "Type"))
            kind->SetSynergyType(unit ? unit->arenaSynergy : 0);
        if (!unit) continue;
        const auto& own = Mine().units->GetUserUnitFromID(unit->id);
        // Enemies are drawn with the skin id 0, even if the player has the same hero in another
        // skin.
        Util::SetUITexture(place.Find("Face"), SpritesLib::GetFaceTextureByUnitIdAndSkinItemId(
                                                   unit->id, own && !areEnemies ? own->skinItemId : 0));
    }
}
