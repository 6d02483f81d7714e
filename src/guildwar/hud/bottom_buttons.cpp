/*
 * Works out what keeps a corps from each command and shows the commands as buttons with that
 * obstacle on them. The two StateOf functions test the obstacles in a fixed order and return the
 * first that holds; ShowState turns the result into covers and a countdown. UpdateMainButton reads
 * the selection from the battlefield and passes the player's corps to UpdateCommands, which fills
 * the cells. It runs when the selection changes and also about ten times a second, since
 * cool-downs and passives end without any change of selection. Clicks only pass the command on to
 * the battlefield.
 */
#include "guildwar/hud/bottom_buttons.h"

#include "core/looks/catalogue.h"
#include "data/tables/guild_war.h"
#include "engine/application.h"
#include "guildwar/battlefield/battle_field_controller.h"
#include "guildwar/hud/corps_views.h"
#include "ui/cells.h"
#include "ui/widget_util.h"

COMPONENT(UIGuildWarBottomButtons)

using namespace GuildWar;
using SelectionStates = GuildWarBattleFieldManager::SelectionStates;

// ---- Whether the corps can take a command

namespace GuildWar {

namespace {

using enum CommandState::Status;

// The end of the last of these effects; 0 without one.
int EndOf(const CorpsData& corps, std::initializer_list<EPassiveId> passives) {
    // Passives without a table row are skipped. The result may lie in the past, so callers compare
    // it with the current time.
    int end = 0;
    for (const CorpsPassiveData& passive : corps.passives)
        if (const GuildWarPassive* const row = passive.rows.p_passive)
            if (std::ranges::count(passives, EPassiveId{row->id}) > 0)
                end = std::max(end, passive.end_date());
    return end;
}
// Takes milliseconds and keeps whole seconds: 6000 left become 6. The status holds even when the
// rest rounds down to 0.
CommandState Waiting(CommandState::Status status, std::int64_t left) {
    return {status, RoundToInt(static_cast<double>(left) / 1000)};
}
// The obstacle that keeps a corps from any command, and from this kind by the passives that disturb it.
CommandState CommonState(const CorpsData& corps, int now, std::initializer_list<EPassiveId> disturbances) {
    // Mounting a siege weapon goes before the disturbances and gives a plain lock, without a
    // countdown.
    if (EndOf(corps, {EPassiveId::SiegeWeaponMount}) > now) return {ShowLock};
    if (const int end = EndOf(corps, disturbances); end > now) return Waiting(ShowDisturbance, end - now);
    return {};
}

}  // namespace

// The order is lock, disturbance, cool-down, action points. A corps that has gone is locked,
// because without its tables there is no clock to compare with. Functions of other categories than
// the three below skip the tests of ground and passives.
CommandState StateOf(const CorpsData& corps, const GuildWarCombatActiveFunction& function) {
    if (!corps.GetDataTables()) return {ShowLock};
    const int now = corps.GetDataTables()->GetCurrentTimeStamp();
    const auto category = EFunctionCategory{function.functionCategory};
    if (category == EFunctionCategory::Move || category == EFunctionCategory::Attack ||
        category == EFunctionCategory::Skill) {
        // Only a function aimed at the corps itself can be judged by the tile on which the corps
        // stands; for others the target isn't chosen yet. Without a tile the test is left out.
        if (EFunctionTargetType{function.targetType} == EFunctionTargetType::MySelf && corps.tile &&
            !CheckFunctionTileType(function, *corps.tile))
            return {ShowLock};
        const auto hindrance = category == EFunctionCategory::Skill  ? EPassiveId::RestrictSkill
                               : category == EFunctionCategory::Move ? EPassiveId::RestrictMove
                                                                     : EPassiveId::RestrictAttack;
        // The passive of the category and the general one count together, and the later end is
        // shown: with ends at 5000 and 8000 and the time at 2000, the button tells 6 seconds.
        if (const CommandState state = CommonState(corps, now, {hindrance, EPassiveId::RestrictAll});
            state.status != ShowActive)
            return state;
    }
    // Null when the tables hold no entry for this function of the corps; then only the cool-down
    // common to all its commands counts.
    const auto* const used =
        corps.GetDataTables()->corpsFunctionDataTables[CorpsFunctionKey(corps.corps_id(), function.id)];
    // The later of the two cool-downs decides: with its own ending at 12000, the common one at
    // 9000 and the time at 7000, 5 seconds remain.
    const int ready = std::max(used ? used->cooldown_date() : 0, corps.globalCoolTime);
    if (ready > now) return Waiting(ShowCoolTime, ready - now);
    // Points equal to the cost are enough.
    return {corps.GetCurrentActionPoint() >= function.actionPoint ? ShowActive : ShowActionPointLimit};
}

// Moving and mounting have obstacles of their own; the other actions wait only for cool-downs. The
// result is never ShowActionPointLimit.
CommandState StateOf(const CorpsData& corps, const CorpsCustomFunctionData& action) {
    if (!corps.GetDataTables()) return {ShowLock};
    const int now = corps.GetDataTables()->GetCurrentTimeStamp();
    const auto type = ECorpsCustomActionType{action.custom_action_type()};
    CommandState state;
    if (type == ECorpsCustomActionType::Move)
        state = CommonState(corps, now, {EPassiveId::RestrictMove, EPassiveId::RestrictAll});
    if (type == ECorpsCustomActionType::MountSiegeWeapon) {
        const GuildWarTileType* const ground = corps.tile ? corps.tile->p_tileType : nullptr;
        // Ground that isn't known doesn't lock the action; the test needs a tile with a type.
        if (ground && ground->canSetSiegeWeapon != 1) return {ShowLock};
        // No disturbances are listed, so only a mounting that is already running holds this action
        // back.
        state = CommonState(corps, now, {});
    }
    // A lock or disturbance must be returned before the cool-down is looked at, or the countdown
    // would show the wrong reason.
    if (state.status != ShowActive) return state;
    const int ready = std::max(action.cooldown_date(), corps.globalCoolTime);
    return ready > now ? Waiting(ShowCoolTime, ready - now) : CommandState();
}

}  // namespace GuildWar

// ---- The buttons

void UIGuildWarBottomButtons::Describe(engine::ComponentClass& type) {
    type.Operation("Cancel", &UIGuildWarBottomButtons::OnClickCancel);
    type.Operation("NextPlace", &UIGuildWarBottomButtons::OnClickNextPlace);
}

void UIGuildWarBottomButtons::OnStarted() {
    if (auto* const field = GuildWarBattleFieldController::Field())
        field->onSelectionChanged.Add({this, &UIGuildWarBottomButtons::UpdateMainButton});
    // Fills the panel for a selection made before this component began to listen.
    UpdateMainButton();
}

void UIGuildWarBottomButtons::OnUpdate() {
    constexpr float often = 0.1f;  // seconds
    // Unscaled time keeps the countdowns fresh whatever the time scale of the game is.
    m_untilUpdate -= engine::Application::instance().time().unscaledDelta;
    if (m_untilUpdate <= 0) UpdateMainButton();
    if (m_untilUpdate <= 0) m_untilUpdate = often;
}

void UIGuildWarBottomButtons::UpdateMainButton() {
    using enum SelectionStates;
    const auto* const field = GuildWarBattleFieldController::Field();
    // Without a battlefield the panel behaves as if nothing were selected, which hides the texts
    // and leaves no corps to show.
    const SelectionStates state = field ? field->GetSelectionState() : NoSelect;
    const bool isCreating = state == SelectUserFunctionTargetTile,
               isAiming = state == SelectCorpsFunctionTargetTile;
    Util::SetObjectVisible(object().Find("Cancel"), isCreating || isAiming || state == SelectCorpsMove);
    Util::SetObjectVisible(object().Find("NextPlace"), isCreating);
    Util::SetObjectVisible(object().Find("ArtificeDesc"), isAiming);
    UpdateCommands(field ? field->GetSelectedMyCorps() : nullptr);
    // Past this point the field can't be null, since aiming is a state that only a field reports.
    // The next line also relies on the field having a target function whenever it is in that
    // state.
    if (!isAiming) return;
    const GuildWarCombatActiveFunction& function = *field->GetTargetCorpsFunction();
    Util::SetUILabel(object().Find("ArtificeDesc/Name"), function.name);
    Util::SetObjectVisible(object().Find("ArtificeDesc/Value"), function.actionPoint > 0);
    Util::SetUILabel(object().Find("ArtificeDesc/Value"), {"기력: {0}", function.actionPoint});
    Util::SetUILabel(object().Find("ArtificeDesc/Desc"), function.desc);
}

namespace {

// A lock and a cool-down share the black cover and differ by the countdown, which only waiting
// states have. The selection mark gives way to any obstacle.
void ShowState(const engine::Object& button, const CommandState& state, bool isSelected) {
    using enum CommandState::Status;
    const bool isWaiting = state.status == ShowDisturbance || state.status == ShowCoolTime;
    Util::SetObjectVisible(button.Find("Black"), state.status == ShowLock || state.status == ShowCoolTime);
    Util::SetObjectVisible(button.Find("Red"), state.status == ShowDisturbance);
    Util::SetObjectVisible(button.Find("Blue"), state.status == ShowActionPointLimit);
    Util::SetObjectVisible(button.Find("Time"), isWaiting);
    Util::SetObjectVisible(button.Find("Select"), isSelected && state.status == ShowActive);
    if (isWaiting) Util::SetUILabel(button.Find("Time"), {"{0}", state.seconds});
}

}  // namespace

void UIGuildWarBottomButtons::UpdateCommands(const CorpsData* corps) {
    constexpr CatalogueEntry<engine::Object> button{"Prefabs/GUIPrefabs/GuildWar/CommandButton"};
    const auto* const field = GuildWarBattleFieldController::Field();
    Util::Cells cells(object().Find("Commands"), button());
    std::vector<const GuildWarCombatActiveFunction*> functions;
    std::vector<const CorpsCustomFunctionData*> actions;
    if (corps) {
        for (const CorpsFunctionData& each : corps->functions)
            if (each.p_function) functions.push_back(each.p_function);
        using enum ECorpsCustomActionType;
        // The action that doesn't fit the present form of the corps: a siege weapon isn't offered
        // mounting, and other corps aren't offered dismounting.
        const auto other = corps->IsSiegeWeapon() ? MountSiegeWeapon : DismountSiegeWeapon;
        for (const CorpsCustomFunctionData& each : corps->customFunctions)
            if (const auto type = ECorpsCustomActionType{each.custom_action_type()};
                type != Dismiss && type != GlobalCool && type != other)
                actions.push_back(&each);
    }
    // The basic attack stands first.
    const int blow = corps ? corps->basicAttackFunctionId() : 0;
    // False sorts before true, so the basic attack leads and the rest follow by id: with 7 as the
    // basic attack, 3, 7 and 9 become 7, 3, 9.
    std::ranges::sort(functions, {},
                      [blow](const auto* each) { return std::pair(each->id != blow, each->id); });
    std::ranges::sort(actions, {}, [](const auto* each) { return each->custom_action_type(); });
    // Actions take the first cells and functions the ones after them. The field is used unchecked
    // in both loops, because a corps is passed in only when there is a field.
    for (const CorpsCustomFunctionData* const action : actions) {
        engine::Object* const cell = cells.Next();
        if (!cell) return;
        const auto type = ECorpsCustomActionType{action->custom_action_type()};
        const CommandState state = StateOf(*corps, *action);
        ShowIcon(cell->Find("Icon"), "Magic", action->icon());
        ShowState(*cell, state,
                  type == ECorpsCustomActionType::Move &&
                      field->GetSelectionState() == SelectionStates::SelectCorpsMove);
        // Moving stays clickable while the corps is held back; the other actions do nothing until
        // they are active. The click uses the value of the latest refresh.
        const bool isPossible =
            state.status == CommandState::Status::ShowActive || type == ECorpsCustomActionType::Move;
        // Replaces the handler because the cells are filled again at each refresh. It keeps the
        // key and not the action, whose lifetime it doesn't control, and looks up the scene when
        // clicked.
        Util::ReplaceButtonClick(cell, {this, [type, isPossible, key = action->custom_action_key()] {
                                            auto* const scene = GuildWarBattleFieldController::instance();
                                            if (scene && isPossible)
                                                scene->StartCorpsCustomFunction(type, key);
                                        }});
    }
    for (const GuildWarCombatActiveFunction* const function : functions) {
        engine::Object* const cell = cells.Next();
        if (!cell) return;
        ShowIcon(cell->Find("Icon"), function->atlas, function->icon);
        ShowState(*cell, StateOf(*corps, *function),
                  field->GetSelectionState() == SelectionStates::SelectCorpsFunctionTargetTile &&
                      field->GetTargetCorpsFunction() == function);
        // Keeps only the id and asks for the field anew, as the battlefield may be gone by the
        // time of the click.
        Util::ReplaceButtonClick(cell, {this, [id = function->id] {
                                            if (auto* const here = GuildWarBattleFieldController::Field())
                                                here->StartCorpsActiveFunction(id);
                                        }});
    }
    cells.End();
}

void UIGuildWarBottomButtons::OnClickCancel() {
    if (auto* const field = GuildWarBattleFieldController::Field()) field->CancelTargeting();
}
void UIGuildWarBottomButtons::OnClickNextPlace() {
    if (auto* const scene = GuildWarBattleFieldController::instance()) scene->ShowNextCreatePosition();
}
