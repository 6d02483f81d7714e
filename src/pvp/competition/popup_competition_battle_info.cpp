/*
 * Builds a popup with two tabs, one with prepared pages about a battle mode and one with the list
 * of its special rules. Show stores the mode and opens the popup; both tabs are then filled once
 * from the game mode tables, and changing tabs only switches their visibility. A rule becomes a
 * row when GetDesc returns a text for it, mostly by comparing the mode with the table's first row.
 * The turn limit and the barred passives are added after these rows.
 */
#include "pvp/competition/popup_competition_battle_info.h"

#include "core/looks/prefabs_lib.h"
#include "core/looks/sprites_lib.h"
#include "core/scene_util.h"
#include "data/passive_util.h"
#include "data/tables/battle_maps.h"
#include "data/tables/competitions.h"
#include "data/tables/passives.h"
#include "engine/widgets/grid.h"
#include "engine/widgets/scroll_view.h"
#include "player/my_user_data.h"
#include "pvp/competition/competition_manager.h"
#include "ui/construction.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/zorvik_tab_buttons.h"

COMPONENT(PopupCompetitionBattleInfo)

void PopupCompetitionBattleInfo::Show(EnumData::BattleMode battleMode) {
    auto* const popup =
        Util::InstantiateOnUIRoot<PopupCompetitionBattleInfo>(PrefabsLib::competitionBattleInfo());
    if (!popup) return;
    // Must be set before ShowPanel, because the pages and the rules are both chosen by it.
    popup->m_battleMode = battleMode;
    popup->ShowPanel();
}

void PopupCompetitionBattleInfo::ShowPanelImpl() {
    MakePages();
    MakeRules();
    const engine::Object* const strip = object().Find("Tabs");
    auto* const tabs = strip ? strip->Get<ZorvikTabButtons>() : nullptr;
    if (!tabs) return;
    // The handler is added before the first tab is selected, so that this selection can already
    // show one page and hide the other.
    tabs->OnTabChanged.Add({this, &PopupCompetitionBattleInfo::OnTabChanged});
    tabs->SelectTab("Btn_BattleInfo");
}
void PopupCompetitionBattleInfo::OnTabChanged(ZorvikButton& tab) {
    // A tab with another name than Btn_Rule counts as battle info, so exactly one of the two pages
    // is visible.
    const bool isRules = tab.object().name() == "Btn_Rule";
    Util::SetObjectVisible(object().Find("BattleInfo"), !isRules);
    Util::SetObjectVisible(object().Find("Rule"), isRules);
    if (auto* const shown = Util::GetSpecificComponent<engine::ScrollView>(
            &object(), isRules ? "Rule/Scroll View" : "BattleInfo/Scroll View"))
        shown->ResetPosition();
}

static engine::Object* ListOf(const engine::Object& popup, const char* tab) {
    return popup.Find(std::string(tab) + "/Scroll View/Grid");
}
static void Arrange(const engine::Object* list) {
    if (auto* const grid = list ? list->Get<engine::Grid>() : nullptr) grid->Reposition();
}

void PopupCompetitionBattleInfo::MakePages() const {
    const GameModeRule* const rule = Rows<GameModeRule>()[ToInt(m_battleMode)];
    engine::Object* const list = ListOf(object(), "BattleInfo");
    // A mode without a rule gives an empty page, and a prefab that can't be found is left out
    // without stopping the rest.
    for (int i = 0; rule && i < rule->rulePrefab.size(); ++i)
        if (const auto* const page = PrefabsLib::GetPrefab("Prefabs/GUIPrefabs/Multiplay/Competition/" +
                                                           std::string(rule->rulePrefab[i])))
            Util::InstantiateOn(page, list);
    // Arranged once after the loop, when the children are all there.
    Arrange(list);
}

// ---- The rules

static std::string Ratio(int value, int usual) {
    // Gives the value as a multiple of the usual one with up to three decimals: 15000 against
    // 10000 becomes 1.5. A usual value of 0 gives 0 instead of a division by zero.
    return Format("{0:0.###}", usual == 0 ? 0.0 : static_cast<double>(value) / usual);
}

// How a rule of this mode differs from the usual one; empty if it doesn't.
static LocalizedText GetDesc(const GameModeRuleItem& item, const GameModeRule& rule,
                             const GameModeRule& usual) {
    constexpr std::pair<std::string_view, int GameModeRule::*> ratios[] = {
        {"pRawDmg", &GameModeRule::pRawDmg},
        {"sRawDmg", &GameModeRule::sRawDmg},
        {"multipleDmg", &GameModeRule::multipleDmg},
        {"multipleHeal", &GameModeRule::multipleHeal}};
    // These are listed when they are switched off, whatever the usual rule says. canTag below is
    // the reverse and is listed when it is on.
    constexpr std::pair<std::string_view, int GameModeRule::*> barred[] = {
        {"canPause", &GameModeRule::canPause},
        {"canContinue", &GameModeRule::canContinue},
        {"canGetExp", &GameModeRule::canGetExp},
        {"isItemOn", &GameModeRule::isItemOn},
        {"isUndoOn", &GameModeRule::isUndoOn}};
    const std::string_view column(item.columnName);
    for (const auto& [name, member] : ratios)
        if (name == column && rule.*member != usual.*member)
            return {item.desc, Ratio(rule.*member, usual.*member)};
    for (const auto& [name, member] : barred)
        if (name == column && rule.*member == 0) return item.desc;
    if (column == "canTag" && rule.canTag != 0) return item.desc;
    // The range runs from -2 to randDmg - 2, with signs: a value of 5 is shown as "-2 ~ +3", and a
    // value of 2 as "-2 ~ 0".
    if (column == "randDmg" && rule.randDmg != usual.randDmg)
        return {item.desc, Format("{0:+#;-#;0} ~ {1:+#;-#;0}", -2, rule.randDmg - 2)};
    if (column == "toughFightRange" && rule.toughFightRange != usual.toughFightRange)
        return {item.desc, rule.toughFightRange};
    if (column == "multipleHPBase" &&
        (rule.multipleHPBase != usual.multipleHPBase || rule.multipleHPByLv != usual.multipleHPByLv)) {
        const std::string base = Ratio(rule.multipleHPBase, usual.multipleHPBase);
        if (rule.multipleHPByLv == 0) return {item.desc, base};
        // The share by level is counted in ten-thousandths and added to the base ratio. With a
        // base of 12000 against 10000 and 5000 by level, the row shows "1.2 ~ 1.7". The lower
        // bound of 1 guards the division.
        const double most = static_cast<double>(rule.multipleHPBase) / std::max(usual.multipleHPBase, 1) +
                            rule.multipleHPByLv / 10000.0;
        return {item.desc,
                LocalizedText("{0} ~ {1} (LV에 따라 증가)", base, Format("{0:0.###}", most)).Build()};
    }
    if (column == "maxCost") {
        // Rule ids are battle mode values, as in the lookups by m_battleMode. A cost of 0 means no
        // limit and is said in words.
        const int most = Mine().MaxBattleModeUnitCost(EnumData::BattleMode{rule.id});
        return most == 0 ? LocalizedText("제한 없음") : LocalizedText(item.desc, most);
    }
    return {};
}

void PopupCompetitionBattleInfo::MakeRules() const {
    const auto& rules = Rows<GameModeRule>();
    const GameModeRule* const rule = rules[ToInt(m_battleMode)];
    engine::Object* const list = ListOf(object(), "Rule");
    if (!rule || !list) return;
    const auto addRow = [list](const LocalizedText& name, const LocalizedText& desc, std::string_view icon) {
        const engine::Object* const row = Util::InstantiateOn(PrefabsLib::competitionBattleInfoRule(), list);
        if (!row) return;
        Util::SetUILabel(row->Find("Name"), name);
        Util::SetUILabel(row->Find("Desc"), desc);
        Util::SetUITexture(row->Find("Icon"),
                           SpritesLib::GetTexture("TextureAtlas/GameModeRule/" + std::string(icon)));
    };
    // The first row of the table serves as the usual rule. It exists here, because a rule was
    // already found in the same table.
    for (const GameModeRuleItem& item : Rows<GameModeRuleItem>())
        if (const LocalizedText desc = GetDesc(item, *rule, *rules.begin()); !desc.IsEmpty())
            addRow(item.name, desc, item.icon);
    // The turn limit belongs to a map, so it needs a competition mode, a current map and that
    // map's row. If one is missing, the row is left out.
    const bool isCompetition = SceneDataPipe::IsCompetitionMode(m_battleMode);
    const CompetitionMap* const competition = isCompetition ? Competition().map() : nullptr;
    if (const BattleMap* const map = competition ? Rows<BattleMap>()[competition->battleMapId] : nullptr)
        addRow("턴 제한", {"{0}턴 안에 승부가 나지 않으면 두 국가 모두 패배합니다.", map->turn}, "turns");
    for (int i = 0; i < rule->blackListPassive.size(); ++i)
        if (const Passive* const passive = Rows<Passive>()[rule->blackListPassive[i]]) {
            const Text name = Util::GetPassiveName(passive, 0);
            addRow(name, {"{0} 금지", LocalizedText(name).Build()}, Util::GetPassiveIcon(passive, 0));
        }
    Arrange(list);
}
