/*
 * Creates the three popups and turns the player's input into requests to the match server. Each
 * Show replaces an open popup through Create, fills in the new one's data if it has any, and only
 * then calls ShowPanel, whose ShowPanelImpl relies on that data. None of them changes the room
 * itself. The join popup and the map popup stay open until an answer arrives through a callback of
 * Match(), while the popup of the fair rule edits a copy, sends it and closes at once.
 */
#include "pvp/competition/friendly_match_popups.h"

#include "core/battle/random_generater.h"
#include "core/looks/prefabs_lib.h"
#include "core/scene_util.h"
#include "data/tables/competitions.h"
#include "engine/widgets/grid.h"
#include "engine/widgets/text_input.h"
#include "pvp/competition/competition_manager.h"
#include "pvp/competition/friendly_matching_room.h"
#include "pvp/competition/popup_competition_friendly_await.h"
#include "pvp/multiplay/multiplay_manager.h"
#include "pvp/pvp_map_info_list_item.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/widget_util.h"

COMPONENT(PopupCompetitionFriendlyJoin)
COMPONENT(PopupCompetitionFriendlyBattleMapSelect)
COMPONENT(PopupCompetitionFriendlyMatchFairRuleSetting)

// Creates a popup in place of an open one. Its depth is urgent, because it has to lie above the room's popup.
template <class Popup>
static Popup* Create(engine::Ref<Popup>& open, const engine::Object* original) {
    if (open) open->ClosePanel();
    Popup* const popup = Util::InstantiateOnUIRoot<Popup>(original);
    // Also stored when the creation failed, so the reference doesn't keep pointing to the closed
    // popup. Callers get null then and must test for it.
    open = popup;
    if (popup) popup->DepthGrade = DepthManager::Grade::Urgent5th;
    return popup;
}

// ---- Joining a room

void PopupCompetitionFriendlyJoin::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    // No code of this class calls SendFriendlyMatchingCode; it is reached by the name registered
    // here, so the text can't be changed on its own.
    type.Operation("SendFriendlyMatchingCode", &PopupCompetitionFriendlyJoin::SendFriendlyMatchingCode);
}
void PopupCompetitionFriendlyJoin::Show() {
    if (auto* const popup = Create(s_open, PrefabsLib::competitionFriendlyJoin())) popup->ShowPanel();
}
void PopupCompetitionFriendlyJoin::ShowPanelImpl() {
    // A request to join is answered either by a room or by an error. Both callbacks are added
    // before the player can send a number, so no answer is missed.
    Match().OnFriendlyMatchingRoomUpdatedCallback.Add({this, &PopupCompetitionFriendlyJoin::OnRoomUpdated});
    Match().OnErrorOnFriendlyMatchingCallback.Add({this, &PopupCompetitionFriendlyJoin::OnError});
    if (engine::TextInput* const field = this->field()) field->SetSelected(true);
}
engine::TextInput* PopupCompetitionFriendlyJoin::field() const {
    return Util::GetSpecificComponent<engine::TextInput>(&object(), "Code");
}
// Closing takes the game out of friendly mode and drops the fair rule's override. This isn't tied
// to a cancel button: OnRoomUpdated also closes the popup, before it opens the next one.
void PopupCompetitionFriendlyJoin::ClosePanelImpl() { Competition().SetCancelFriendlyMatch(); }

void PopupCompetitionFriendlyJoin::SendFriendlyMatchingCode() {
    // A missing field counts as an empty one, which also keeps the other branch from using a null
    // pointer. Nothing is sent in either case.
    if (!field() || field()->value().empty())
        PanelPopupCenterText::Show("친선전 번호를 입력해주세요.", 1);
    else
        Match().JoinFriendlyMatchingRoom(field()->value(), false);
}
void PopupCompetitionFriendlyJoin::OnRoomUpdated(std::shared_ptr<FriendlyMatchingRoom> room) {
    ClosePanel();
    PopupCompetitionFriendlyAwait::ShowJoin(std::move(room), false);
}
// The number stays, to be corrected.
void PopupCompetitionFriendlyJoin::OnError(EnumData::FriendlyMatchingError error, const JsonObject& data) {
    CompetitionManager::ShowErrorPopupOnFriendlyMatching(error, data);
}

// ---- Choosing a map

void PopupCompetitionFriendlyBattleMapSelect::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnBtnConfirm", &PopupCompetitionFriendlyBattleMapSelect::OnBtnConfirm);
    type.Operation("OnBtnCancel", &PopupCompetitionFriendlyBattleMapSelect::OnBtnCancel);
}
void PopupCompetitionFriendlyBattleMapSelect::Show(const std::string& roomId, int selectedMapId) {
    auto* const popup = Create(s_open, PrefabsLib::competitionFriendlyBattleMapSelect());
    if (!popup) return;
    // Both values have to be set before ShowPanel: ShowPanelImpl marks the row of the selected
    // map, and the buttons send the room's id.
    popup->m_roomId = roomId;
    popup->m_selectedMapId = selectedMapId;
    popup->ShowPanel();
}
void PopupCompetitionFriendlyBattleMapSelect::Close() {
    if (s_open) s_open->ClosePanel();
}

void PopupCompetitionFriendlyBattleMapSelect::ShowPanelImpl() {
    // Added before the search for the grid, so the server's message can close the popup even if
    // the grid is missing.
    Match().OnFriendlyMatchingCallback.Add({this, &PopupCompetitionFriendlyBattleMapSelect::OnMessage});
    engine::Object* const grid = object().Find("Maps/Scroll View/Grid");
    if (!grid) return;
    // The random entry shares m_rows with the real maps, so no CompetitionMap may have the id 0.
    AddRow(*grid, Random_BattleMapId);
    for (const CompetitionMap& map : Rows<CompetitionMap>()) AddRow(*grid, map.id);
    // Has to follow the last AddRow, so that the layout covers all rows.
    if (auto* const cells = grid->Get<engine::Grid>()) cells->Reposition();
    // Does more than mark the selection: it is also what fills the new rows, since AddRow doesn't
    // call UpdateUI.
    OnSelecteMap(m_selectedMapId);
}
void PopupCompetitionFriendlyBattleMapSelect::AddRow(engine::Object& grid, int mapId) {
    auto* const row = Util::InstantiateOn<PvpMapInfoListItem>(PrefabsLib::pvpMapInfoListItem(), &grid);
    if (!row) return;
    m_rows[mapId] = row;
    Util::SetButtonClick(&row->object(), {this, [this, mapId] { OnSelecteMap(mapId); }});
}
void PopupCompetitionFriendlyBattleMapSelect::OnSelecteMap(int mapId) {
    m_selectedMapId = mapId;
    // Goes through all rows, not just the chosen one, so that the previous row loses its mark. An
    // id without a row leaves none marked.
    for (const auto& [id, row] : m_rows)
        row->UpdateUI(PermanentDataUtil::GetCompetitionBattleModeByBattleMapId(id), id, id == mapId);
}

void PopupCompetitionFriendlyBattleMapSelect::OnBtnConfirm() {
    // Noted before the draw below overwrites the 0 that stands for random.
    const bool isRandom = m_selectedMapId == Random_BattleMapId;
    if (isRandom) {
        std::vector<int> ids;
        for (const CompetitionMap& map : Rows<CompetitionMap>()) ids.push_back(map.id);
        // The host's client makes the draw, so the message names a definite map for all members.
        // If 0 is selected and 5 is drawn, it carries the mapId 5 and isRandom true.
        m_selectedMapId = RandomGenerater::Pick(ids);
    }
    Match().FriendlyMatchUpdate(
        {{"type", "ChangeMap"}, {"roomId", m_roomId}, {"mapId", m_selectedMapId}, {"isRandom", isRandom}});
}
// The room has to hear of a cancelled choice too, because decks can't be edited while
// isChangingMap is set. The popup doesn't close here but in OnMessage.
void PopupCompetitionFriendlyBattleMapSelect::OnBtnCancel() {
    Match().FriendlyMatchUpdate({{"type", "CancelChangeMap"}, {"roomId", m_roomId}});
}
void PopupCompetitionFriendlyBattleMapSelect::OnMessage(const JsonObject& message) {
    const std::string type = message.Get("type", "");
    // Other types share this callback and are ignored, as is a message without a type.
    if (type == "ChangeMap" || type == "CancelChangeMap") ClosePanel();
}

// ---- The fair rule

namespace {

// A setting of the fair rule that the host can choose: the buttons of the group, from the left, stand for
// these values.
struct Choice {
    // The name of the object that holds the buttons. MostOf also tells the settings apart by it.
    const char* group;
    // The index of a value is the index of its button, so the order follows the layout and isn't
    // sorted. The first value must be the highest, because MostOf takes it as the upper limit.
    std::vector<int> values;
    // Present every setting as an int, so that switches such as rune can be handled like levels.
    int (*get)(const FairRule& rule);
    void (*set)(FairRule& rule, int value);
};
// The order of the rows matters to Normalize: a setting that limits others has to stand before
// them, as TreasureEnhance does before TreasureEnhancePassive, and Rune before the two settings
// that need runes.
const std::vector<Choice> choices = {{"TreasureEnhance",
                                      {12, 0, 6},
                                      [](const FairRule& rule) { return rule.treasureEnhance; },
                                      [](FairRule& rule, int value) { rule.treasureEnhance = value; }},
                                     {"TreasureEnhancePassive",
                                      {12, 0, 6},
                                      [](const FairRule& rule) { return rule.treasureEnhancePassive; },
                                      [](FairRule& rule, int value) { rule.treasureEnhancePassive = value; }},
                                     {"Rune",
                                      {1, 0},
                                      [](const FairRule& rule) { return rule.rune ? 1 : 0; },
                                      [](FairRule& rule, int value) { rule.rune = value != 0; }},
                                     {"RuneSetPassive",
                                      {1, 0},
                                      [](const FairRule& rule) { return rule.runeSet ? 1 : 0; },
                                      [](FairRule& rule, int value) { rule.runeSet = value != 0; }},
                                     {"RuneEnhance",
                                      {5, 0},
                                      [](const FairRule& rule) { return rule.runeEnhance; },
                                      [](FairRule& rule, int value) { rule.runeEnhance = value; }}};

// The highest value of the choice that isn't above this one.
int Nearest(const Choice& choice, int value) {
    // With the values 12, 0 and 6, a 7 gives 6 and a 15 gives 12. The start value 0 is itself in
    // every list, so the result is always the value of a button.
    int nearest = 0;
    for (const int each : choice.values)
        if (each <= value) nearest = std::max(nearest, each);
    return nearest;
}
// The highest value that the other settings allow: a treasure's passives are limited by its level, and
// without runes there are no sets or levels of runes.
int MostOf(const Choice& choice, const FairRule& rule) {
    const std::string_view group = choice.group;
    // With a treasureEnhance of 6 the passives may be 0 or 6, and 12 is out of reach.
    if (group == "TreasureEnhancePassive") return rule.treasureEnhance;
    const bool isOfRunes = group == "RuneSetPassive" || group == "RuneEnhance";
    return isOfRunes && !rule.rune ? 0 : choice.values[0];
}
void Normalize(FairRule& rule) {
    // One pass is enough, because each limit depends only on settings already corrected. An
    // enhancement of 6 with passives of 12 ends as 6 and 6. Switching runes off sets their sets
    // and levels to 0, and switching them on again doesn't bring the old values back.
    for (const Choice& choice : choices)
        choice.set(rule, std::min(Nearest(choice, choice.get(rule)), MostOf(choice, rule)));
}

}  // namespace

void PopupCompetitionFriendlyMatchFairRuleSetting::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("Apply", &PopupCompetitionFriendlyMatchFairRuleSetting::Apply);
}
void PopupCompetitionFriendlyMatchFairRuleSetting::Show(const FairRule& fairRule) {
    auto* const popup = Create(s_open, PrefabsLib::competitionFriendlyFairRuleSetting());
    if (!popup) return;
    // A copy: the player's changes stay in this popup until Apply sends them.
    popup->m_fairRule = fairRule;
    popup->ShowPanel();
}
void PopupCompetitionFriendlyMatchFairRuleSetting::Close() {
    if (s_open) s_open->ClosePanel();
}
void PopupCompetitionFriendlyMatchFairRuleSetting::ShowPanelImpl() {
    // The room's rule may hold values without a button. A treasureEnhance of 9 becomes 6 here, so
    // that UpdateUI finds a button to mark.
    Normalize(m_fairRule);
    // The click handlers keep a reference to the choice, which stays valid because the table lives
    // as long as the program.
    for (const Choice& choice : choices)
        if (const engine::Object* const group = object().Find(choice.group))
            for (int i = 0; i < group->childCount(); ++i)
                Util::SetButtonClick(group->Child(i),
                                     {this, [this, &choice, i] {
                                          // The index isn't checked, so a group may have no more
                                          // children than its choice has values.
                                          choice.set(m_fairRule, choice.values[static_cast<std::size_t>(i)]);
                                          // A click can make other settings impossible, so they
                                          // are lowered before the buttons are drawn.
                                          Normalize(m_fairRule);
                                          UpdateUI();
                                      }});
    UpdateUI();
}
void PopupCompetitionFriendlyMatchFairRuleSetting::UpdateUI() const {
    for (const Choice& choice : choices)
        for (std::size_t i = 0; i < choice.values.size(); ++i) {
            const engine::Object* const group = object().Find(choice.group);
            engine::Object* const button = group ? group->Child(static_cast<int>(i)) : nullptr;
            const int value = choice.values[i];
            // Uses the same limit as Normalize, so a button that can be pressed is never corrected
            // back. With a treasureEnhance of 0, only the 0 of the passives stays enabled.
            Util::SetButtonEnable(button, value <= MostOf(choice, m_fairRule));
            // Since the rule is normalized and a choice has no value twice, one button of each
            // group is marked.
            if (button) Util::SetObjectVisible(button->Find("Select"), value == choice.get(m_fairRule));
        }
}
void PopupCompetitionFriendlyMatchFairRuleSetting::Apply() {
    // The rule's text is parsed again so that it goes into the message as an object, not as a
    // string. The room's id is asked for only now, and is empty if the player is in no room.
    Match().FriendlyMatchUpdate({{"type", "ChangeFairRule"},
                                 {"fairRule", ParseJson(m_fairRule.ToString())},
                                 {"roomId", Competition().friendlyMatchingRoomId()}});
    // Closes without waiting for the server, unlike the popup for the map.
    ClosePanel();
}
