/*
 * Fills two popups about stories. PopupScenarioInfo is used again if the screens already have one
 * under its name; it takes the scenario from the shared battle data and adds the player's ambition
 * and victory grade. PopupScenarioStart is created on each Show and gets its texts and its
 * callback from the caller. ShowCurrentRelation fills it from the battle's relation and passes no
 * callback, so the story can then be read but not started.
 */
#include "world/storybook/popup_scenario_info.h"

#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sprites_lib.h"
#include "data/tables/relations.h"
#include "data/tables/story.h"
#include "data/tables/texts.h"
#include "engine/drawing/text.h"
#include "player/missions/user_save_flags.h"
#include "player/missions/user_scenarios.h"
#include "player/my_user_data.h"
#include "ui/construction.h"
#include "ui/ui_components.h"
#include "ui/widget_util.h"

COMPONENT(PopupScenarioInfo)
COMPONENT(PopupScenarioStart)

void PopupScenarioInfo::Show() {
    UIComponents& screens = UIComponents::instance();
    auto* const popup = screens.IsExist("ScenarioInfo")
                            ? screens.Item("ScenarioInfo")->Get<PopupScenarioInfo>()
                            : Util::InstantiateOnUIRoot<PopupScenarioInfo>(PrefabsLib::scenarioInfo());
    if (popup) popup->ShowPanel();
}
void PopupScenarioInfo::Hide() {
    // The popup is fetched only when it is active, so hiding it twice, or before it was ever
    // shown, does nothing.
    if (UIComponents::instance().IsActiveSelf("ScenarioInfo"))
        UIComponents::instance().Item("ScenarioInfo")->Get<PopupScenarioInfo>()->ClosePanel();
}

// The fourth chapter has two names, as the story can take two ways there.
static LocalizedText ChapterTitle(const Scenario& scenario) {
    // Chapter 3 reads text 9011003. Chapter 4 reads 9011004 if needAmbition is "minus", in
    // capitals or not, and 9011005 otherwise. If the text is missing, the title keeps its number
    // and has an empty name.
    constexpr int firstName = 9011000;
    const bool isOtherWay =
        scenario.chapterNo == 4 && !text::EqualsIgnoreCase(scenario.needAmbition, "minus");
    const StringDefine* const name =
        Rows<StringDefine>()[firstName + scenario.chapterNo + (isOtherWay ? 1 : 0)];
    return {"제 {0} 장 {1}", scenario.chapterNo, name ? std::string_view(name->txt) : std::string_view()};
}

void PopupScenarioInfo::ShowPanelImpl() {
    const SceneDataPipe& battle = TheBattle();
    const Scenario* const scenario = Rows<Scenario>()[battle.scenarioId];
    if (!scenario) return;
    const MyUserData& mine = Mine();
    // Ambition belongs to one storybook only. In others the top part is hidden, though its title
    // and gauge are still filled below.
    const bool hasAmbition = battle.storybookId == ClientConst::STORYBOOK_ZORVIK;
    Util::SetObjectVisible(object().Find("info_top"), hasAmbition);
    Util::SetUILabel(object().Find("info_top/Title"), ChapterTitle(*scenario));
    const int ambition = mine.saveflags->GetAmbition(scenario->id, true, scenario->StorybookId);
    // The cast matters: a division of whole numbers would leave the gauge at 0 until the maximum
    // is reached.
    Util::SetUIGauge(object().Find("info_top/Ambition_Gauge_chro/RedGauge"),
                     static_cast<float>(ambition) / ClientConst::MAX_AMBITION);

    if (const engine::Object* const texts = object().Find("Bg_02/Terms_Bg/SmT_Bg")) {
        Util::SetUILabel(texts->Find("Chapter"), {"제 {0} 화", scenario->episodeNo});
        Util::SetUILabel(texts->Find("ChapterTitle"), scenario->accidentName);
        Util::SetUILabel(texts->Find("Label"), scenario->mapDescription);
    }
    if (const engine::Object* const tile = object().Find("Bg_02/Terms_Bg/FlowChartItem")) {
        Util::SetUITexture(tile->Find("Img"),
                           SpritesLib::GetCronicleTexture(scenario->atlas, scenario->chartImage));
        using enum EnumData::ScenarioModeLevel;
        // Hard and normal mode have separate grades. Without a record the grade is 0 and all three
        // icons stay plain; with grade 2 the first two are lit and the third is plain.
        const auto& record = (*mine.scenarios)[scenario->id];
        const int grade = record ? record->GetVictoryGrade(battle.isScenarioHardMode() ? Hard : Normal) : 0;
        for (int i = 1; i <= 3; ++i)
            Util::SetUISprite(tile->Find("Grade" + std::to_string(i)),
                              grade >= i ? "miniquest_icon_s" : "miniquest_icon_n");
    }
}

// ---- A relation's story

void PopupScenarioStart::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnGoBattleButton", &PopupScenarioStart::OnGoBattleButton);
}

void PopupScenarioStart::Show(std::string_view scenarioName, std::string_view scenarioImgName,
                              std::string_view desc, engine::Callback<void()> startBattleCallback) {
    auto* const popup = Util::InstantiateOnUIRoot<PopupScenarioStart>(PrefabsLib::popupScenarioStart(),
                                                                      {.preserveLocalPosition = true});
    if (!popup) return;
    popup->m_startBattle = std::move(startBattleCallback);
    Util::SetUILabel(popup->object().Find("Title/Label"), scenarioName);
    Util::SetUILabel(popup->object().Find("Scenario/ScrollView/Grid/Value"), desc);
    // An image name that isn't a number counts as picture 0.
    const int picture = text::Parse<int>(scenarioImgName).value_or(0);
    Util::SetUITexture(popup->object().Find("ScenarioImg"),
                       SpritesLib::GetTexture(SpritesLib::GetEventMapPath(picture)));
    // OnGoBattleButton calls the callback without a check, so the button must be hidden when there
    // is none. The callback therefore has to be stored before this line.
    Util::SetObjectVisible(popup->object().Find("BtnGoScenario"), static_cast<bool>(popup->m_startBattle));
    popup->ShowPanel();
}

void PopupScenarioStart::ShowCurrentRelation() {
    if (const RelationList* const relation = Rows<RelationList>()[TheBattle().relationId])
        Show(relation->scenarioName, relation->scenarioImage, relation->desc, {});
}
