// The panel about a town: what the player's own towns bring in, and what can be plundered in others.
#include "battle/deck/battle_deck.h"
#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "core/texts/number_util.h"
#include "data/tables/texts.h"
#include "data/tables/towns.h"
#include "engine/widgets/scroll_view.h"
#include "player/land/town_rules.h"
#include "player/land/user_defense_decks.h"
#include "player/land/user_states.h"
#include "player/land/user_towns.h"
#include "player/my_user_data.h"
#include "player/units/user_units.h"
#include "player/user_info.h"
#include "player/user_options.h"
#include "pvp/history/panel_history.h"
#include "ui/reward_grid.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/ui_dead_end_checker.h"
#include "ui/widgets/heroes/leader_effects.h"
#include "ui/widgets/heroes/unit_ui.h"
#include "ui/widgets/place_marks.h"
#include "world/areainfo/panel_area_info.h"
#include "world/court/panel_change_king.h"
#include "world/map/world_map_control_flow.h"
#include "world/map/world_map_controller.h"
#include "world/town/town_display.h"

using EnumData::GoodsType;
using EnumData::TownBuildingType;

// Needs m_userTown. Two questions shape the panel, whether the town is the player's and whether it
// is a castle; the groups are chosen by them first, and the same questions then decide which of
// them are filled.
void PanelAreaInfo::ShowTown() {
    const UserTown& town = *m_userTown;
    // Remembered for Tick, which redraws the panel once the owner no longer agrees with it.
    // ShowMayor reads it too, so it must be set before that call.
    m_isOwnTown = town.IsOwnTerritory();
    const bool isCastle = town.isCastle();
    std::vector<std::string_view> groups{"Top/name", "Top/AreaType", "Top/State", "Top/inst_stateCondition",
                                         "Top/Sprite"};
    if (isCastle)
        groups.insert(groups.end(),
                      {"Top/inst_unit", "Top/governor", "Top/inst_MayorEffect", "Top/governorskill"});
    // Without a castle the list is the same whoever owns the town. A castle shows its buildings to
    // its owner, and to others the reward for the whole state.
    groups.push_back(!isCastle ? "InfoListNoTown" : m_isOwnTown ? "InfoListTown" : "InfoListTown2");
    groups.push_back(m_isOwnTown ? "BottomResources" : "BottomItemList");
    // The player's own town without a castle matches neither branch and gets no button.
    if (!m_isOwnTown)
        groups.push_back("BottomBtn/BtnRecon");
    else if (isCastle)
        groups.insert(groups.end(), {"BottomBtn/BtnManageTown", "BottomBtn/BtnDefense", "BottomBtn/BtnTax"});
    ShowGroups(groups);

    const State* const state = Rows<State>()[town.townInfo->state];
    Util::SetUILabel(Part("Top/name"), town.townInfo->name);
    Util::SetUILabel(Part("Top/State"), state ? std::string_view(state->name) : std::string_view());
    Util::SetUILabel(Part("Top/AreaType"), Util::GetTownCategoryDesc(town.id));
    if (auto* const condition = Part("Top/inst_stateCondition")->Get<StateConditionUI>())
        condition->SetStateCondition((*Mine().states)[town.townInfo->state].get());

    // Only a castle has a mayor and one of the two long lists; other towns show a picture and a
    // fixed text.
    if (isCastle) {
        ShowMayor();
        if (m_isOwnTown)
            ShowBuildings();
        else
            ShowStateReward();
    } else {
        TownDisplay::ShowPicture(Part("InfoListNoTown/Picture"), town);
        Util::SetUILabel(Part("InfoListNoTown/Label"),
                         "관문은 자원을 생산하지 않으나, 국경을 방어하는데 있어 유효한 전장입니다.");
    }
    if (m_isOwnTown) {
        ShowHarvest();
        // The badge counts open places: 5 slots with 3 units in them show "2". With none left it
        // is hidden and its text emptied.
        const int free = town.GetDefenceSlotCount() - Mine().defenseDecks->GetNumUnitsIn(town.id);
        engine::Object* const badge = Part("BottomBtn/BtnDefense/notice_new");
        Util::SetObjectVisible(badge, free > 0);
        if (badge) Util::SetUILabel(badge->Find("Label"), free > 0 ? std::to_string(free) : "");
    } else {
        ShowPlunder();
        // The button is dimmed below this level and open from the level itself on; the same
        // constant fills the message, so the two can't drift apart.
        constexpr int lowest = ClientConst::RECON_ATTACK_MIN_LEVEL;
        engine::Object* const recon = Part("BottomBtn/BtnRecon");
        Util::SetUILabel(recon->Find("Label"), isCastle ? "정찰하기" : "공격");
        // The panel is drawn many times, so the checker is added on the first drawing and found
        // again later.
        recon->GetOrAdd<UIDeadEndChecker>()->SetDimmed(
            Mine().info->level() < lowest, {"공성전은 군주Rank {0}부터 진행 가능합니다.", lowest});
    }
}

// The mayor of another player's town is only known from the last reconnaissance.
void PanelAreaInfo::ShowMayor() const {
    // A copy of the pointer, since for another player's town it is turned to a different object
    // below while the member must stay.
    std::shared_ptr<UserTown> town = m_userTown;
    std::shared_ptr<UserUnit> mayor;
    if (m_isOwnTown) {
        mayor = Mine().GetMayorUnit(town->id);
    } else if (const UserData* const owner = town->ownerData()) {
        // This object, rather than the one in m_userTown, carries the mayor's id learnt from the
        // reconnaissance. If there is none, the mayor stays null and the face is shown as unknown.
        town = TheBattle().opponentTown;
        if (town) mayor = owner->units->GetUserUnitFromID(town->mayorUnitId);
    }
    if (auto* const face = Part("Top/inst_unit")->GetInChildren<UnitUI>(true)) {
        if (mayor)
            face->SetUserUnit(mayor.get());
        else
            face->SetUnknown();
        // Cleared on every drawing, because the face is reused: a handler from the player's own
        // town would otherwise stay when another's is shown. It is set again only for an own town
        // that has a mayor.
        face->OnClickHandler = nullptr;
        if (mayor && m_isOwnTown) face->OnClickHandler = [](UnitUI&) { PanelChangeKing::ShowChangeMayor(); };
    }
    // Without a mayor the effect gets null for the town as well, even when the town is known.
    if (auto* const effect = Part("Top/inst_MayorEffect")->Get<MayorEffectUI>())
        effect->SetMayorEffect(mayor, mayor ? town : nullptr);
}

void PanelAreaInfo::ShowBuildings() const {
    const UserTown& town = *m_userTown;
    const engine::Object* const list = Part("InfoListTown");
    Util::SetUILabel(list->Find("List01/SizeValue"), TownDisplay::CastleSize(town));
    Util::SetUILabel(list->Find("List02/AreaName"), TownUtil::GetFarmName(town.id));
    Util::SetUILabel(list->Find("List03/AreaName"), TownUtil::GetMarketName(town.id));
    using enum TownBuildingType;
    // Ties each pair of labels to the building they tell about. Another building needs one more
    // row here and its two labels in the template.
    constexpr struct {
        const char *caption, *value;
        TownBuildingType building;
    } rows[] = {
        {"List01/HP", "List01/HPValue", CASTLE},          {"List02/Label", "List02/Value", FOOD_PLANT},
        {"List03/Label", "List03/Value", SILVER_PLANT},   {"List04/Label", "List04/Value", FOOD_STORAGE},
        {"List05/Label", "List05/Value", SILVER_STORAGE}, {"List06/Label", "List06/Value", SAFE}};
    for (const auto& row : rows)
        TownDisplay::ShowBuilding(town, row.building, list->Find(row.caption), list->Find(row.value));
    // Popularity is no building, so it is written apart from the loop; 80 of at most 100 reads
    // "80/100".
    Util::SetUILabel(list->Find("List07/LV"), town.popularityGradeState());
    Util::SetUILabel(list->Find("List07/Value"), {"{0}/{1}", town.popularity, town.maxPopularity()});
}

// The reward for holding all towns of the state.
void PanelAreaInfo::ShowStateReward() const {
    const engine::Object* const list = Part("InfoListTown2");
    // ShowBattleField turns this rule on in the same list, so it has to be turned off for towns.
    Util::SetObjectVisible(list->Find("BattleFieldRule"), false);
    Util::SetUILabel(list->Find("TitleBg_02/title"), "지역 통일 보상");
    const State* const state = Rows<State>()[m_userTown->townInfo->state];
    // The reward is described by a mail: the state's dailyMail is the key, and the mail's first
    // reward and type give the contents. If the state or the mail isn't found, the list of rewards
    // stays empty and the rest is still written.
    const Mail* const mail = state ? Rows<Mail>()[state->dailyMail] : nullptr;
    std::vector<RewardInfo> rewards;
    if (mail) rewards = RewardInfo::GetRewardInfos(mail->reward0, EnumData::RewardType{mail->type0});
    Util::AddRewardUI(list->Find("Scroll View/Grid"), rewards, {.scale = 0.7f});
    Util::SetUILabel(list->Find("Text"), {"{0} 지역의 통일을 유지하면\n매일 위의 보상을 획득할 수 있습니다.",
                                          state ? std::string_view(state->name) : std::string_view()});
}

void PanelAreaInfo::ShowHarvest() const {
    // Called by ShowTown and then again by Tick, so that the stores are seen to grow; it therefore
    // touches only what can change by itself and the cover over it.
    const engine::Object* const goods = Part("BottomResources/Goods");
    Util::SetObjectVisible(Part("BottomResources/Dim"), !m_userTown->isCastle());
    for (const auto& [path, type] :
         {std::pair("FoodsUI/Goods", GoodsType::Food), std::pair("SilverUI/Goods", GoodsType::Silver)}) {
        const engine::Object* const store = goods->Find(path);
        if (!store) continue;
        const bool isCastle = m_userTown->isCastle();
        // A negative amount is shown as 0. Towns without a castle aren't asked at all and show 0
        // of 0.
        const int amount = isCastle ? std::max(m_userTown->GetHarvestAmount(type), 0) : 0;
        const int most = isCastle ? m_userTown->GetTownStorageMax(type) : 0;
        Util::SetUILabel(store->Find("value"), engine::Color(), Util::Commify(amount));
        // The test keeps a store without room from dividing by zero; 250 of 1000 fills a quarter
        // of the bar.
        Util::SetUIGauge(store->Find("Bar"),
                         most > 0 ? static_cast<float>(amount) / static_cast<float>(most) : 0);
    }
}

void PanelAreaInfo::ShowPlunder() const {
    const UserTown& town = *m_userTown;
    const engine::Object* const bottom = Part("BottomItemList");
    const bool canFight = Mine().CheckMultiBattleCount();
    // Two reasons can cover the goods: the town yields nothing, or the player has no battle left
    // today.
    Util::SetObjectVisible(bottom->Find("Dim"), !town.isCastle() || !canFight);
    // When both reasons hold, the spent battles are told, since canFight is tested first.
    Util::SetUILabel(
        bottom->Find("Dim/Label"),
        canFight ? LocalizedText("이 거점에선 자원이 생산되지 않습니다")
                 : LocalizedText("공성전 1일 출진 횟수를 모두 사용했습니다.\n(1일 최대 {0}회 출진 가능, 매일 "
                                 "자정 초기화)",
                                 UserOptions::instance().multiBattleTryLimit));
    const bool isKnown = TheBattle().opponentTown && town.ownerData();
    for (const auto& [path, type] : {std::pair("Goods/FoodsUI/Goods", GoodsType::Food),
                                     std::pair("Goods/SilverUI/Goods", GoodsType::Silver)}) {
        const engine::Object* const store = bottom->Find(path);
        if (!store) continue;
        Util::SetUILabel(store->Find("value"), engine::Color(),
                         !town.isCastle() ? "0"
                         : isKnown        ? Util::Commify(town.GetPlunderableAmount(type))
                                          : "??");
        // The bar stays empty even when the amount is known; only the number tells it.
        Util::SetUIGauge(store->Find("Bar"), 0);
    }
    std::vector<RewardInfo> rewards;
    // For other towns the list stays empty, but it is still passed on below.
    if (town.isCastle()) {
        const Town& row = *town.townInfo;
        for (const auto& [id, type] : {std::pair(row.reward0, row.type0), std::pair(row.reward1, row.type1)})
            std::ranges::copy(RewardInfo::GetRewardInfos(id, EnumData::RewardType{type}),
                              std::back_inserter(rewards));
        // Both rewards are joined before this, so that a reward found in both of them can be seen
        // as a repetition; the item filter then works on the shortened list.
        rewards = RewardInfo::ExceptNotItemRewards(RewardInfo::DistinctRewards(rewards));
    }
    Util::AddRewardUI(bottom->Find("Scroll View/Grid"), rewards, {.scale = 0.7f, .depth = 1});
    if (auto* const scroll = bottom->Find("Scroll View")->Get<engine::ScrollView>()) scroll->ResetPosition();
}

// ---- The player's actions

void PanelAreaInfo::Recon() {
    // The same operation serves battle fields and towns. A battle field needs a routine, as it
    // waits for the player's answer, and that routine runs on the control flow rather than on this
    // panel.
    if (m_battleField) {
        WorldMapControlFlow::instance().StartRoutine(ReconBattleField());
        return;
    }
    WorldMapControlFlow& flow = WorldMapControlFlow::instance();
    // Taken by the flow's town id and not from m_userTown. A town the player's data doesn't hold
    // ends the call.
    const auto& town = (*Mine().towns)[flow.controlTownId];
    if (!town) return;
    // A castle is scouted first, any other town attacked at once, in keeping with the two captions
    // that ShowTown gives the button.
    if (town->isCastle())
        flow.ReconTown();
    else
        flow.AttackTown();
}

void PanelAreaInfo::ManageTown() { WorldMapControlFlow::instance().ManageTown(); }

void PanelAreaInfo::SetDefenceUnitDeck() {
    PanelHistory::Close();
    // The deck screen opens only if the deck could be begun; the panel closes either way.
    if (BattleDeck::Begin({.mode = EnumData::BattleMode::DefenseDeck}))
        WorldMapController::instance()->ShowBattleDeckUI(true, false);
    // Unlike ClosePanel, this does nothing if the panel has already been closed on the way, so the
    // map and the main menu aren't told twice.
    ClosePopup();
}

void PanelAreaInfo::CollectTax() {
    // Without a map, as outside the world map, the tap has no effect.
    if (WorldMapController* const map = WorldMapController::instance()) map->HarvestTownGoods(ActingTownId());
}
