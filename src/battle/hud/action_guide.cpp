/*
 * Shows two lines of text, Guide and Message, that follow what the player is ordering. OnStarted
 * hooks three handlers to the events of ControlFlow: one for the status, one for the skill and one
 * for the item. Each handler overwrites what the one before it showed, so the order in which
 * ControlFlow's values are set decides what stays on screen. ShowMessage clears both lines before
 * it writes, while ShowGuide touches Guide alone, and both stay dark unless IsPlayersOrder agrees.
 */
#include "battle/hud/action_guide.h"

#include "battle/flow/control_flow.h"
#include "battle/units/unit_data.h"
#include "core/battle/running_match.h"
#include "core/battle/running_script.h"
#include "core/battle/scene_data_pipe.h"
#include "data/tables/items.h"
#include "data/tables/skills.h"
#include "data/tables/texts.h"
#include "engine/widgets/anchor.h"
#include "ui/widget_util.h"

COMPONENT(ActionGuideController)

using EnumData::ActionMessageType;
using enum ControlStatus;

void ActionGuideController::Describe(engine::ComponentClass& type) {
    type.Field("offsetBelowBoss", &ActionGuideController::m_offsetBelowBoss);
}

void ActionGuideController::OnStarted() {
    HideAll();
    auto* const anchor = object().Get<engine::Anchor>();
    if (anchor && (TheBattle().isRaidMode() || TheBattle().isWorldBossMode())) {
        // Replaces the anchor's offset instead of adding to it, and takes effect through Apply.
        anchor->offset = m_offsetBelowBoss;
        anchor->Apply();
    }
    ControlFlow& turns = Turns();
    turns.OnStatusChanged.Add({this, &ActionGuideController::UpdateActionGuideMessage});
    turns.OnControlSKillIdChanged.Add({this, &ActionGuideController::UpdateGuideMessageByControlSkillId});
    turns.OnControlItemIdChanged.Add({this, &ActionGuideController::UpdateGuideMessageByControlItemId});
}

// The guide tells only of the player's own orders, and only while no script runs.
static bool IsPlayersOrder() {
    const UnitData* const unit = Turns().controllingUnit();
    // Without a controlled unit the order still counts as the player's; a unit of the other side
    // rules it out.
    return runningBattle.isUserMode() && !runningMatch.isWatchingBattle && !runningMatch.isReplayBattle &&
           (!unit || unit->unitSide() == Zorvik::UnitSide::OWN) && !runningScript.isRunning;
}

void ActionGuideController::UpdateActionGuideMessage(ControlStatus status) {
    switch (status) {
        case SELECT_UNIT: {
            // With no unit selected the text is the one for moving.
            const auto& unit = runningBattle.controllingUnit;
            return ShowMessage(ActionMessageType::Normal, unit && unit->isDone ? "행동 완료" : "이동");
        }
        case MOVED:
        case ATTACK:
            return ShowMessage(ActionMessageType::Normal, "공격");
        case PINCER:
            return ShowMessage(ActionMessageType::Normal, "협공");
        case USEITEM:
        case QUICK_USEITEM:
            // ShowGuide leaves Message as it is, so an earlier text has to be cleared here. The
            // two cases for several targets below skip this, and the name of the skill stays
            // visible beside the guide.
            HideAll();
            return ShowGuide(9001006);
        case MULTI_TARGET_ATK:
            return ShowGuide(9001002);
        case MULTI_TARGET_ART:
            return ShowGuide(9001005);
        case DOSOMETHING:
            // Message keeps its text while the action runs.
            return Util::SetObjectVisible(object().Find("Guide"), false);
        case IDLE:
        case ARTIFICE:
        case QUICK_ARTIFICE:
        case DONE:
            return HideAll();
        default:
            // Any other status leaves both lines as they are.
            return;
    }
}

static ActionMessageType StyleOf(const Skill& skill) {
    using enum EnumData::SkillTypes;
    // The table holds a plain number; one that matches none of the four elements gets the normal
    // style.
    switch (static_cast<EnumData::SkillTypes>(skill.skillType)) {
        case ATK_FIRE:
            return ActionMessageType::Fire;
        case ATK_WATER:
            return ActionMessageType::Water;
        case ATK_GROUND:
            return ActionMessageType::Earth;
        case ATK_WIND:
            return ActionMessageType::Wind;
        default:
            return ActionMessageType::Normal;
    }
}

void ActionGuideController::UpdateGuideMessageByControlSkillId() {
    const Skill* const skill = Rows<Skill>()[runningBattle.controlSkillId];
    // When an item casts the skill, the player reads the item's name, but the color still comes
    // from the skill.
    const Item* const item =
        ControlFlow::isSkillByItem() ? Rows<Item>()[runningBattle.controlItemId] : nullptr;
    if (skill)
        ShowMessage(StyleOf(*skill), item ? item->name : skill->name);
    else
        HideAll();
}
void ActionGuideController::UpdateGuideMessageByControlItemId() {
    if (const Item* const item = Rows<Item>()[runningBattle.controlItemId])
        ShowMessage(ActionMessageType::Normal, item->name);
    else
        HideAll();
}

// ---- The two lines

void ActionGuideController::ShowGuide(int stringId) {
    const StringDefine* const row = Rows<StringDefine>()[stringId];
    engine::Object* const guide = object().Find("Guide");
    // A missing text row hides the guide, as does an order that isn't the player's.
    Util::SetObjectVisible(guide, row && IsPlayersOrder());
    if (guide && row) Util::SetUILabel(guide->Find("Label"), row->txt);
}

void ActionGuideController::ShowMessage(ActionMessageType type, const LocalizedText& text) {
    // Indexed by the number of the ActionMessageType, so the entries must keep the order of that
    // enum, and a new type needs a color here or the index runs past the end.
    constexpr engine::Color colors[] = {
        {1, 0.55f, 0.35f}, {0.55f, 0.8f, 1}, {0.75f, 1, 0.85f}, {0.9f, 0.78f, 0.55f}, {1, 0.95f, 0.84f}};
    // Comes before the check below, so an order that isn't the player's also removes the text that
    // stood there.
    HideAll();
    engine::Object* const message = object().Find("Message");
    if (!message || !IsPlayersOrder()) return;
    message->SetActive(true);
    Util::SetUILabel(message->Find("Label"), colors[ToInt(type)], text);
}

void ActionGuideController::HideAll() {
    for (const char* const line : {"Guide", "Message"}) Util::SetObjectVisible(object().Find(line), false);
}
