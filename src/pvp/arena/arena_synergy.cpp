/*
 * Draws the icon of a synergy type, and a popup that lists synergy levels with their needs,
 * targets and passives. A tap on the icon opens the popup for the type it stored last. The popup
 * has two modes, told apart by m_synergy: with a synergy it compares the levels of that type with
 * the run's heroes, without one it shows what the heroes picked for battle have reached. Open sets
 * m_synergy before the panel is shown, because ShowPanelImpl chooses the mode by it. Both modes
 * then go through ShowLevels and ShowHeroes, and the static functions build the texts of a level.
 */
#include "pvp/arena/arena_synergy.h"

#include "core/battle/scene_data_pipe.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sprites_lib.h"
#include "core/scene_util.h"
#include "data/passive_util.h"
#include "data/tables/arena.h"
#include "engine/widgets/grid.h"
#include "player/contests/arena_own_data.h"
#include "pvp/arena/arena_util.h"
#include "ui/construction.h"
#include "ui/widget_util.h"
#include "ui/widgets/heroes/special_state_ui.h"

COMPONENT(ArenaSynergyTypeUI)
COMPONENT(PopupArenaSynergyInfo)

// ---- The icon

void ArenaSynergyTypeUI::Describe(engine::ComponentClass& type) {
    // The field and the operation are registered under string names, which stay the same when the
    // C++ members are renamed. No method of the class writes m_isClickable, so this registration
    // is the way to change its default.
    type.Field("clickable", &ArenaSynergyTypeUI::m_isClickable);
    type.Operation("OnClick", &ArenaSynergyTypeUI::OnClick);
}
// The id is stored even if it has no row. The whole object is hidden then, and a later call with a
// valid id shows it again.
void ArenaSynergyTypeUI::SetSynergyType(int arenaSynergyId) {
    m_synergyType = arenaSynergyId;
    const ArenaSynergy* const synergy = Rows<ArenaSynergy>()[arenaSynergyId];
    object().SetActive(synergy != nullptr);
    if (!synergy) return;
    // The lit picture has the sprite name of the plain one with an "A" added: "fire" would give
    // "fireA" and "fire". Both are set here, so SetActive only has to switch between them.
    Util::SetUISprite(object().Find("Active"), std::string(synergy->icon) + "A");
    Util::SetUISprite(object().Find("Deactive"), synergy->icon);
}
// Exactly one of the two pictures is asked to be visible. This is not the SetActive of the engine
// object, which shows or hides the icon as a whole.
void ArenaSynergyTypeUI::SetActive(bool isActive) const {
    Util::SetObjectVisible(object().Find("Active"), isActive);
    Util::SetObjectVisible(object().Find("Deactive"), !isActive);
}
void ArenaSynergyTypeUI::OnClick() {
    if (m_isClickable) PopupArenaSynergyInfo::Show(m_synergyType);
}

// ---- The popup

void PopupArenaSynergyInfo::Show(int arenaSynergyId) {
    // An unknown id must not reach Open as null, since null there means the other mode, the levels
    // of the picked heroes.
    if (const ArenaSynergy* const synergy = Rows<ArenaSynergy>()[arenaSynergyId]) Open(synergy);
}
void PopupArenaSynergyInfo::Show() { Open(nullptr); }
void PopupArenaSynergyInfo::Open(const ArenaSynergy* synergy) {
    auto* const popup = Util::InstantiateOnUIRoot<PopupArenaSynergyInfo>(PrefabsLib::popupArenaSynergyInfo());
    if (!popup) return;
    // This has to precede ShowPanel, as the contents depend on it.
    popup->m_synergy = synergy;
    popup->ShowPanel();
}

// Both modes fill the same widgets. Without a synergy the face is hidden, the description is empty
// and the sign gets the id 0.
void PopupArenaSynergyInfo::ShowPanelImpl() {
    Util::SetUILabel(object().Find("Top/Name"),
                     m_synergy ? LocalizedText(m_synergy->name) : "출전 장수의 시너지");
    Util::SetUILabel(object().Find("Top/Desc"), m_synergy ? LocalizedText(m_synergy->desc) : LocalizedText());
    engine::Object* const face = object().Find("Top/Face");
    Util::SetObjectVisible(face, m_synergy);
    if (m_synergy) Util::SetUITexture(face, SpritesLib::GetFaceTextureByFaceId(m_synergy->face));
    if (auto* const sign = Util::GetSpecificComponent<ArenaSynergyTypeUI>(&object(), "Top/Type"))
        sign->SetSynergyType(m_synergy ? m_synergy->id : 0);
    Heroes heroes;
    if (m_synergy) {
        std::vector<int> types;
        // The types of all the run's heroes are collected, repeats included, because a level can
        // need several heroes of one type. Only heroes of the popup's own type go into the list of
        // faces. These are borrowed pointers; the run's data keeps owning the heroes.
        for (const auto& hero : ArenaOwnData::instance().GetUserUnits()) {
            types.push_back(hero->unitSynergyType());
            if (types.back() == m_synergy->id) heroes.push_back(hero.get());
        }
        // The first list holds the levels to show, the second those that the run's heroes reach.
        ShowLevels(PermanentDataUtil::GetSynergyLists(m_synergy->id),
                   PermanentDataUtil::GetUnitSynergy(types, true));
    } else {
        heroes = TheBattle().GetPickedUserUnits();
        const Levels reached = ArenaUtil::GetPickedSynergies();
        // The same list is passed twice, so each row is marked as reached.
        ShowLevels(reached, reached);
    }
    ShowHeroes(heroes);
}

// Heroes beyond the number of places are not shown: with 5 places and 7 heroes the last 2 are left
// out. Spare places are switched off.
void PopupArenaSynergyInfo::ShowHeroes(const Heroes& heroes) const {
    const engine::Object* const places = object().Find("Heroes");
    for (int i = 0; places && i < places->childCount(); ++i) {
        const auto index = static_cast<std::size_t>(i);
        places->Child(i)->SetActive(index < heroes.size());
        if (index < heroes.size())
            Util::SetUITexture(places->Child(i), SpritesLib::GetFaceTexture(heroes[index]));
    }
    Util::SetObjectVisible(object().Find("NoHeroes"), heroes.empty());
}

// Rows are added to the grid and none are removed, so this is meant to run once for each popup. A
// level counts as reached if the same pointer is in both lists; equal contents would not be
// enough.
void PopupArenaSynergyInfo::ShowLevels(const Levels& levels, const Levels& reached) {
    engine::Object* const list = object().Find("Levels/Scroll View/Grid");
    for (const ArenaSynergyList* const level : levels)
        if (engine::Object* const row = Util::InstantiateOn(
                PrefabsLib::GetPrefab("Prefabs/GUIPrefabs/Multiplay/Arena/SynergyLevel"), list))
            ShowLevel(*row, *level, std::ranges::count(reached, level) > 0);
    // The grid can only be arranged once all rows are in it.
    if (auto* const grid = list ? list->Get<engine::Grid>() : nullptr) grid->Reposition();
    Util::SetObjectVisible(object().Find("NoLevels"), levels.empty());
}

// ---- A level of a synergy

static std::string NameOf(int arenaSynergyId) {
    // An unknown type gives an empty name, which Join and NeedsOf leave out.
    const ArenaSynergy* const synergy = Rows<ArenaSynergy>()[arenaSynergyId];
    return synergy ? LocalizedText(synergy->name).Build() : "";
}
static std::string Join(const std::vector<std::string>& parts) {
    // The separator is added only when text already exists, so "A", "" and "B" become "A, B".
    std::string text;
    for (const std::string& part : parts)
        if (!part.empty()) text += (text.empty() ? "" : ", ") + part;
    return text;
}
// The number of heroes of each type that a level needs, including the levels before it.
static std::string NeedsOf(const ArenaSynergyList& last) {
    // The chain follows prevSynergy down to a level without a predecessor. The search in the chain
    // ends the loop if a level refers back to one already visited.
    std::vector<const ArenaSynergyList*> chain;  // the highest level first
    for (const ArenaSynergyList* level = &last; level && std::ranges::count(chain, level) == 0;
         level = Rows<ArenaSynergyList>()[level->prevSynergy])
        chain.push_back(level);
    // A list of pairs keeps the types in the order of first appearance, beginning with the lowest
    // level. If that level needs types 3 and 3, and the next adds 3 and 5, the result is 3 of type
    // 3 and 1 of type 5.
    std::vector<std::pair<int, int>> counts;
    for (auto level = chain.rbegin(); level != chain.rend(); ++level)
        for (const int type : (*level)->synergy) {
            const auto known = std::ranges::find(counts, type, &std::pair<int, int>::first);
            if (known != counts.end())
                ++known->second;
            else
                counts.emplace_back(type, 1);
        }
    std::vector<std::string> parts;
    for (const auto& [type, count] : counts)
        if (const std::string name = NameOf(type); !name.empty())
            parts.push_back(std::to_string(count) + " " + name);
    return Join(parts);
}
static std::string TargetsOf(const ArenaSynergyList& level) {
    // This mark among the job styles means that the level applies to all heroes, so the other
    // targets are not listed.
    constexpr int everybody = 99;
    constexpr const char* styles[] = {"만능계", "무관계", "문관계"};
    if (level.jobStyleTarget.Contains(everybody)) return LocalizedText("전체").Build();
    std::vector<std::string> parts;
    // The style number is the index into the labels; a number outside them is skipped.
    for (const int style : level.jobStyleTarget)
        if (style >= 0 && style < std::ssize(styles)) parts.push_back(LocalizedText(styles[style]).Build());
    for (const int type : level.synergyTarget) parts.push_back(NameOf(type));
    return Join(parts);
}

void PopupArenaSynergyInfo::ShowLevel(engine::Object& row, const ArenaSynergyList& level, bool isReached) {
    Util::SetObjectVisible(row.Find("Reached"), isReached);
    Util::SetUILabel(row.Find("Needs"), {"{0}", NeedsOf(level)});
    Util::SetUILabel(row.Find("Targets"),
                     {"{0} : {1}", LocalizedText("적용 대상").Build(), TargetsOf(level)});
    const engine::Object* const passives = row.Find("Passives");
    for (int i = 0; passives && i < passives->childCount(); ++i) {
        engine::Object& place = *passives->Child(i);
        const ArenaPassiveList* const entry =
            i < level.passive.size() ? Rows<ArenaPassiveList>()[level.passive[i]] : nullptr;
        // A null result covers both a missing entry and a missing passive. Below the check, entry
        // can be used without another test.
        PassiveUI* const icon = ArenaUtil::ShowPassive(place, entry);
        if (!icon) continue;
        icon->SetIsDim(!isReached);
        const std::string name = LocalizedText(Util::GetPassiveName(icon->passive(), entry->value)).Build();
        const int rate = entry->triggerRateValue;
        // Zero parts are left out. Value 10 with rate 30 gives "name : 10, 30%", value 0 with rate
        // 30 gives "name : 30%", value 10 with rate 0 gives "name : 10", and two zeros leave the
        // name alone.
        Util::SetUILabel(place.Find("Desc"), rate > 0 && entry->value != 0
                                                 ? LocalizedText("{0} : {1}, {2}%", name, entry->value, rate)
                                             : rate > 0 ? LocalizedText("{0} : {1}%", name, rate)
                                             : entry->value != 0
                                                 ? LocalizedText("{0} : {1}", name, entry->value)
                                                 : LocalizedText("{0}", name));
    }
}
