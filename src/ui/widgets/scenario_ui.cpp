/*
 * Fills the tile from the scenario's row and from the player's progress. UpdateUI with an id picks
 * the row and the mode, then the other UpdateUI redraws the tile from them and leaves it without
 * focus. UpdateUIState has to come after that, since a redraw activates the tile and sets its lock
 * anew. Enabling and disabling the tile also shows and hides its flow lines, which it destroys
 * with itself.
 */
#include "ui/widgets/scenario_ui.h"

#include "core/game_time.h"
#include "core/looks/sprites_lib.h"
#include "data/tables/story.h"
#include "net/server_time.h"
#include "player/missions/user_save_flags.h"
#include "player/missions/user_scenarios.h"
#include "player/my_user_data.h"
#include "script/xml_importer.h"
#include "ui/widget_util.h"

COMPONENT(ScenarioUI)

using EnumData::ScenarioKind;
using EnumData::ScenarioModeLevel;

void ScenarioUI::Describe(engine::ComponentClass& type) {
    type.Operation("OnClick", &ScenarioUI::OnClick);
    type.Operation("OnDoubleClick", &ScenarioUI::OnDoubleClick);
}

static bool IsEnding(const Scenario& scenario) {
    return ScenarioKind{scenario.scenarioKind} == ScenarioKind::Ending;
}

int ScenarioUI::scenarioId() const { return m_scenario ? m_scenario->id : 0; }
// Needs a scenario: the callers test m_scenario first.
bool ScenarioUI::CanPlay() const { return Mine().scenarios->CanPlayScenario(m_scenario->id, m_mode); }
int ScenarioUI::currentAmbition() const {
    return m_scenario ? Mine().saveflags->GetAmbition(m_scenario->id, true, m_scenario->StorybookId) : 0;
}

void ScenarioUI::UpdateUI(int scenarioId, ScenarioModeLevel modeLevel) {
    m_mode = modeLevel;
    if (const Scenario* const scenario = Rows<Scenario>()[scenarioId]) {
        m_scenario = scenario;
        object().SetName(std::to_string(scenarioId));  // the tutorial finds the tile by this name
    }
    UpdateUI();
}

void ScenarioUI::UpdateUI() {
    if (!m_scenario) return;
    Mine().scenarios->SetEnterState(m_scenario->id, m_mode);
    object().SetActive(true);
    Util::SetUITexture(object().Find("Img"),
                       SpritesLib::GetCronicleTexture(m_scenario->atlas, m_scenario->chartImage));
    Util::SetUILabel(object().Find("Title bg/Title text"), m_scenario->accidentName);
    // Either check alone locks the tile. SetFocus asks only CanPlay, so a tile locked by its
    // script alone keeps the colours of a playable one.
    Util::SetObjectVisible(object().Find("LockBg"),
                           !CanPlay() || !XmlImporter::CheckEventScipt(m_scenario->eventScript));
    const bool isEnding = IsEnding(*m_scenario);
    // An ending shows FinalDeco in place of the colour marks, whatever its needAmbition says.
    Util::SetObjectVisible(object().Find("color_r"), !isEnding && m_scenario->needAmbition == "Plus");
    Util::SetObjectVisible(object().Find("color_b"), !isEnding && m_scenario->needAmbition == "Minus");
    Util::SetObjectVisible(object().Find("FinalDeco"), isEnding);
    Util::SetUISprite(object().Find("Title bg"),
                      isEnding ? "chronicle_frame_text_f" : "chronicle_frame_text");
    ShowGrade();
    ShowReleaseDate();
    SetFocus(false);
}

// Adds a lock but never removes one, so a tile that has become free needs UpdateUI first.
void ScenarioUI::UpdateUIState() {
    m_uiMode = Mine().scenarios->GetUIState(m_mode, scenarioId());
    object().SetActive(m_uiMode != EnumData::ScenarioModeUI::Hide);
    // In the harder modes a scenario also waits for the one before it.
    if (m_uiMode == EnumData::ScenarioModeUI::Lock) Util::SetObjectVisible(object().Find("LockBg"), true);
}

// The marks fill up from the first: grade 2 in this mode lights marks 1 and 2. Without a record
// none is lit, and an ending hides all three.
void ScenarioUI::ShowGrade() const {
    const auto& record = (*Mine().scenarios)[m_scenario->id];
    for (int i = 1; i <= 3; ++i) {
        engine::Object* const mark = object().Find("Grade" + std::to_string(i));
        Util::SetObjectVisible(mark, !IsEnding(*m_scenario));
        Util::SetUISprite(
            mark, record && record->GetVictoryGrade(m_mode) >= i ? "miniquest_icon_s" : "miniquest_icon_n");
    }
}

// Shows the release date of the next episode of a serialized storybook.
void ScenarioUI::ShowReleaseDate() const {
    const Storybook* const storybook = Rows<Storybook>()[m_scenario->StorybookId];
    const auto date = DateTime::Parse(m_scenario->openDate);
    // The order matters: storybook and date are tested before they are read. A date that has
    // passed hides the label.
    const bool isShown = m_mode == ScenarioModeLevel::Normal && storybook && storybook->serialization == 1 &&
                         date && *date > Util::GetGMTTime(ServerTime::Now());
    Util::SetObjectVisible(object().Find("Releasedatelabel"), isShown);
    // date may hold nothing if the text could not be parsed, so it is read only when isShown. 5
    // March gives 3/5.
    if (isShown) Util::SetUILabel(object().Find("Releasedatelabel"), {"{0}/{1}", date->month(), date->day()});
}

void ScenarioUI::SetFocus(bool isFocused) const {
    if (!m_scenario) return;
    const bool canPlay = CanPlay();
    // An ending keeps its own frame even when it can't be played; then the title alone turns grey
    // here. A playable scenario in focus gets chronicle_frame_y_s.
    const std::string frame = IsEnding(*m_scenario) ? "chronicle_frame_f"
                              : canPlay             ? "chronicle_frame_y"
                                                    : "chronicle_frame_b";
    Util::SetUISprite(&object(), frame + (isFocused ? "_s" : "_n"));
    Util::SetLabelColor(object().Find("Title bg/Title text"), !canPlay    ? engine::Color{0.5f, 0.5f, 0.5f}
                                                              : isFocused ? engine::Color{1, 0.8f, 0}
                                                                          : engine::Color{0.8f, 0.8f, 0.8f});
    Util::SetObjectVisible(object().Find("Title bg/Shadow"), !isFocused);
    Util::SetObjectVisible(object().Find("Shadow"), !isFocused);
    Util::SetObjectVisible(object().Find("Effect"), isFocused);
}

void ScenarioUI::ShowFlowLines(bool areShown) const {
    for (const auto& line : flowLines) Util::SetObjectVisible(line, areShown);
}
// The tile owns its lines; an empty reference is passed over.
void ScenarioUI::OnDestroyed() {
    for (const auto& line : flowLines)
        if (line) line->Destroy();
}
