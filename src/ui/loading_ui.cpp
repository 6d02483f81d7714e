/*
 * Fills the loading screen and moves its gauge. SetUI picks a picture, lets GetLoadingEntry turn
 * the change of scene into a kind of tip, and has SetTip choose among the rows of the table.
 * SetLoadingPercentage only sets a goal, as a rule, towards which OnUpdate moves the gauge frame
 * by frame, so percentage() tells what is shown and not what was asked for. Widgets that aren't
 * there are passed over. CheckLoadingUIPopup works from outside: it lends a popup the screen's
 * layer until the transition has ended.
 */
#include "ui/loading_ui.h"

#include "core/battle/random_generater.h"
#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "core/looks/image_downloader.h"
#include "core/resource_manager.h"
#include "core/zorvik_load_indicator.h"
#include "data/tables/texts.h"
#include "engine/application.h"
#include "engine/objects/ease.h"
#include "ui/construction.h"

using EnumData::BattleMode;
using EnumData::LoadingEntry;

COMPONENT(LoadingUI)

void LoadingUI::Describe(engine::ComponentClass& type) {
    type.Field("loadingGauge", &LoadingUI::m_loadingGauge);
    type.Field("loadingDesc", &LoadingUI::m_loadingDesc);
    type.Field("tipLabel", &LoadingUI::m_tipLabel);
    type.Field("percentageLabel", &LoadingUI::m_percentageLabel);
    type.Field("loadingScene", &LoadingUI::m_loadingScene);
    type.Field("loadingSceneScenario", &LoadingUI::m_loadingSceneScenario);
    type.Field("loadingSceneWorldMap", &LoadingUI::m_loadingSceneWorldMap);
}

engine::Name LoadingUI::layer() {
    return ms_instance ? ms_instance->object().layer() : engine::Name("Loading");
}

void LoadingUI::SetLoadingDescString(std::string_view desc) {
    if (m_loadingDesc) m_loadingDesc->SetKey(desc);
}

void LoadingUI::SetLoadingProgressActive(bool active) {
    // The gauge's parent is switched, so what lies around the gauge goes with it.
    if (m_loadingGauge) m_loadingGauge->object().parent()->SetActive(active);
    if (m_percentageLabel) m_percentageLabel->object().SetActive(active);
}

void LoadingUI::SetLoadingPercentage(float percentage, bool instantly) {
    if (!m_loadingGauge) return;
    // The way starts at what the gauge shows now, so a new goal in the middle of a run causes no
    // jump.
    m_gaugeFrom = m_loadingGauge->fillAmount;
    m_gaugeTo = percentage;
    m_gaugeTime = 0;
    // Zero is set at once even without instantly, so the gauge doesn't run backwards at a new
    // start.
    if (!instantly && percentage != 0) return;
    m_loadingGauge->fillAmount = percentage;
    // 1 means arrived; OnUpdate then leaves the gauge alone.
    m_gaugeTime = 1;
    ShowPercentage();
}

void LoadingUI::OnUpdate() {
    if (!m_loadingGauge) return;
    if (m_gaugeTime < 1) {
        // The way takes a quarter of a second whatever its length: a frame of 0.05 seconds adds
        // 0.2. Unscaled time keeps the gauge running while the game's time is slowed or stopped.
        m_gaugeTime =
            std::min(1.0f, m_gaugeTime + engine::Application::instance().time().unscaledDelta / 0.25f);
        // The last step assigns the goal itself. A rounding error could otherwise leave the gauge
        // just below 1, and IsFull would stay false.
        m_loadingGauge->fillAmount =
            m_gaugeTime < 1 ? engine::Lerp(m_gaugeFrom, m_gaugeTo,
                                           engine::Ease(engine::EaseType::easeInSine, m_gaugeTime))
                            : m_gaugeTo;
    }
    ShowPercentage();
}

void LoadingUI::ShowPercentage() {
    // The cast cuts off the fraction, so 0.999 is shown as 99%. Callers must have checked that
    // there is a gauge.
    if (m_percentageLabel)
        m_percentageLabel->SetText(std::to_string(static_cast<int>(m_loadingGauge->fillAmount * 100)) + "%");
}

void LoadingUI::SetUI(std::string_view from, std::string_view to, const std::string& customImgPath) {
    const SceneDataPipe& battle = TheBattle();
    const bool isStory = to == "StageSelect" || to == "ScenarioMap" || battle.isScenarioMode();
    const auto& pictures = isStory ? m_loadingSceneScenario : m_loadingSceneWorldMap;
    // Chosen even when customImgPath is given, since the tip depends on it, too.
    const std::string picture = pictures.empty() ? std::string() : RandomGenerater::Pick(pictures);
    SetTip(picture, GetLoadingEntry(from, to, battle.battleMode()));
    if (!m_loadingScene) return;
    const auto show = [this](std::shared_ptr<engine::Texture> texture) {
        // Without a texture the picture that is already there stays.
        if (texture) m_loadingScene->SetTexture(std::move(texture));
    };
    if (customImgPath.empty()) {
        show(ResourceManager::instance().LoadResource<engine::Texture>(ClientConst::LOADING_SCENE_PATH +
                                                                       picture));
    } else {
        ImageDownloader::instance().LoadTexture(customImgPath, {this, show});
    }
}

// Tips made for the picture displace the others. Only when there are none do the general tips
// count, together with those for the entry; both must have no picture of their own.
void LoadingUI::SetTip(std::string_view picture, LoadingEntry entry) {
    std::vector<const Loading*> tips;
    const auto collect = [&](auto suits) {
        for (const Loading& tip : Rows<Loading>())
            if (suits(tip)) tips.push_back(&tip);
    };
    const auto isFor = [](LoadingEntry entry) {
        return [=](const Loading& tip) { return tip.matching.empty() && tip.entry == ToInt(entry); };
    };
    if (!picture.empty()) collect([&](const Loading& tip) { return tip.matching == picture; });
    if (tips.empty()) {
        collect(isFor(LoadingEntry::Common));
        // Without this test the general tips would be in the list twice.
        if (entry != LoadingEntry::Common) collect(isFor(entry));
    }
    std::vector<int> rates;
    // rates runs parallel to tips: the rate at an index belongs to the tip at the same index.
    for (const Loading* tip : tips) rates.push_back(tip->rate);
    if (m_tipLabel) m_tipLabel->SetKey(tips.empty() ? Text() : RandomGenerater::Pick(tips, rates)->name);
}

// The mode matters only on the way into "BattleMap"; elsewhere the two scenes decide. From
// "BattleMap" to "WorldMap" gives StrategyBattleEnd, from another scene WorldMapEnter. Unlisted
// scenes and modes give Common, with which SetTip adds no special tips.
LoadingEntry GetLoadingEntry(std::string_view from, std::string_view to, BattleMode mode) {
    const bool afterBattle = from == "BattleMap";
    if (to == "StageSelect")
        return afterBattle ? LoadingEntry::ScenarioBattleEnd : LoadingEntry::StageSelectEnter;
    if (to == "ScenarioMap")
        return afterBattle ? LoadingEntry::ScenarioBattleEnd : LoadingEntry::ScenarioEnter;
    if (to == "WorldMap") return afterBattle ? LoadingEntry::StrategyBattleEnd : LoadingEntry::WorldMapEnter;
    if (to != "BattleMap") return LoadingEntry::Common;
    switch (mode) {
        case BattleMode::Scenario:
        case BattleMode::Relation:
            return LoadingEntry::ScenarioBattleStart;
        case BattleMode::Siege:
            return LoadingEntry::SiegeBattleStart;
        case BattleMode::Sham:
            return LoadingEntry::ShamBattleStart;
        case BattleMode::AnnihilationWar:
            return LoadingEntry::AnnihilationWarBattleStart;
        case BattleMode::ThousandBattle:
            return LoadingEntry::ThousandBattleStart;
        case BattleMode::Raid:
            return LoadingEntry::RaidStart;
        case BattleMode::BattleField:
            return LoadingEntry::BattleFieldStart;
        case BattleMode::Competition_Annihilation:
        case BattleMode::Competition_Brawl:
            return LoadingEntry::CompetitionStart;
        case BattleMode::WorldBoss:
            return LoadingEntry::WorldBossStart;
        case BattleMode::Arena:
            return LoadingEntry::ArenaStart;
        default:
            return LoadingEntry::Common;
    }
}

void Util::CheckLoadingUIPopup(engine::Object& popup) {
    // The loading screen still exists while the scene is being shown, but nobody would lower the popup again.
    if (!LoadingUI::IsExistInstance() || ZorvikLoadIndicator::instance().isSceneShown()) return;
    popup.SetLayerInTree(LoadingUI::layer());
    ZorvikLoadIndicator::instance().OnceTransitionEnded.Add({&popup, [&popup] {
                                                                 // The root is looked up when the transition has
                                                                 // ended, not beforehand, since the new scene may
                                                                 // have brought another one.
                                                                 const engine::Object* const root =
                                                                     GetUIRoot();
                                                                 if (root)
                                                                     popup.SetLayerInTree(root->layer());
                                                             }});
}
