/*
 * Holds the actions and texts that the bond screens share: purchase, error messages, trigger
 * texts, the check before a bond's battle, and the ways to a hero's lineage or info. The actions
 * that wait for the player or the server are routines, which stop as soon as the player declines
 * or a needed row or popup is missing. RefuseDuringMatch is the common gate that keeps the player
 * from leaving a running match; it tells the reason itself, so its callers just stop.
 */
#include "heroes/relations/relation_actions.h"

#include "core/battle/running_match.h"
#include "core/battle/scene_data_pipe.h"
#include "core/loaded_scene_check_util.h"
#include "core/looks/prefabs_lib.h"
#include "data/tables/items.h"
#include "data/tables/relations.h"
#include "data/tables/units.h"
#include "engine/objects/tween.h"
#include "net/http_request.h"
#include "player/my_user_data.h"
#include "player/units/user_units.h"
#include "pvp/multiplay/multiplay_manager.h"
#include "ui/construction.h"
#include "ui/navigation/common_mission_short_cut.h"
#include "ui/popups/consuming_popups.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/popup_sub_menu_buttons.h"

using EnumData::ShortCutType;
using EnumData::UnitRelationPassiveTriggerType;

static void Notify(LocalizedText text) { PanelPopup1BtnConfirm::ShowPopup("알림", std::move(text)); }

void UnitRelationUIUtil::TellError(std::string_view errorType) {
    // The name goes into the text for notEnough. Without the item row the name is empty and the
    // other reasons still work.
    const Item* const item = Rows<Item>()[RelationItemID];
    const std::pair<std::string_view, LocalizedText> reasons[] = {
        {"disabled", "사용할 수 없습니다."},
        {"notEnough", {"{0}이(가) 부족합니다.", item ? item->name : Text()}},
        {"alreadyPurchased", "이미 구매한 인연입니다."},
        {"notPurchased", "인연을 구매해야 합니다."},
        {"alreadyComplete", "이미 완료한 인연입니다."},
        {"lackMoney", "재화가 부족합니다."},
        {"not enough goods", "재화가 부족합니다."},
        {"lackGold", {"{0}이(가) 부족합니다.", "금전"}}};
    // A type that isn't in the table shows no message, so a new error of the server needs an entry
    // above.
    for (const auto& [type, text] : reasons)
        if (type == errorType) Notify(text);
}

engine::Routine UnitRelationUIUtil::PurchaseUnitRelation(int relationId) {
    const RelationList* const relation = Rows<RelationList>()[relationId];
    const Item* const item = Rows<Item>()[RelationItemID];
    if (!relation || !item) co_return;
    // This settles only whether the player has and gives the needed items; the bond itself is
    // bought by the request that follows.
    const bool isPaid = co_await ConsumingItemsPopupController::WaitForPayment(
        {.title = item->name,
         .text = {"{0}을(를) 사용하여\n인연의 여정을 시작합니다.", item->name},
         .button = "확인"},
        {{RelationItemID, relation->needStringCount}});
    if (!isPaid) co_return;
    const Reply reply =
        co_await HttpRequest::SendAndWait("/relation/purchase", {{"relation_id", relationId}});
    if (!reply.success()) {
        TellError(reply.errorType());
    } else if (engine::Object* const effect =
                   Util::InstantiateOnUIRoot(PrefabsLib::purchaseRelationEffect())) {
        // The effect stays for 0.8 seconds, fades for 0.4 and then destroys itself, 1.2 seconds
        // after the purchase. If it can't be made, the purchase still stands.
        engine::Tween::AlphaTo(
            *effect, 0,
            {.time = 0.4f, .delay = 0.8f, .onComplete = {effect, [effect] { effect->Destroy(); }}});
    }
}

LocalizedText UnitRelationUIUtil::GetPassiveTriggerTypeText(UnitRelationPassiveTriggerType trigger,
                                                            int unitCount) {
    const auto text = [&](const char* ofAll, const char* ofSome) {
        // A count below 1 chooses the text without a number, and any other count fills {0}: for
        // GoToBattle, 0 gives "모두 출진 시 발동" and 3 gives "3명 이상 출진 시 발동".
        const LocalizedText when = unitCount < 1 ? LocalizedText(ofAll) : LocalizedText{ofSome, unitCount};
        return LocalizedText{"[79FFFA]{0}: [FFFFFF]", when.Build()};
    };
    switch (trigger) {
        using enum UnitRelationPassiveTriggerType;
        case GoToBattle:
            return text("모두 출진 시 발동", "{0}명 이상 출진 시 발동");
        case Retreat:
            return text("퇴각 시 발동", "{0}명 이상 퇴각 시 발동");
        case Adjacent:
            return text("인접 시 발동", "{0}명 이상 인접 시 발동");
        default:
            // A new kind of trigger needs a case of its own above, or each text for it ends in
            // this exception.
            throw std::invalid_argument("bonds have no such trigger");
    }
}

// ---- Shortcuts

static bool IsInMatch() {
    // A friendly battle counts in any scene. Elsewhere the scene and the manager's existence are
    // checked first, so that Match() is asked only when there is a manager.
    return runningMatch.isFriendlyBattle || (LoadedSceneCheckUtil::isCompetitionScene() &&
                                             MultiplayManager::HasInstance() && !Match().isStepInvalid());
}
bool UnitRelationUIUtil::RefuseDuringMatch() {
    // True means refused, with the player already told why.
    if (IsInMatch()) Notify("경쟁전 중에는 불가능합니다.");
    return IsInMatch();
}

engine::RoutineOf<bool> UnitRelationUIUtil::CheckSceneForRelationBattle() {
    // On the world map nothing is lost by leaving, so there is no question. Elsewhere a running
    // match is refused outright, and only then is the player asked.
    if (LoadedSceneCheckUtil::isWorldMap()) co_return true;
    if (RefuseDuringMatch()) co_return false;
    const engine::Ref question = PanelPopup2Buttons::CreateInstance();
    if (!question) co_return false;
    question->SetTitle("인연 시나리오 시작");
    question->SetLabel2(LoadedSceneCheckUtil::isAnnihilationWar()
                            ? "인연 시나리오를 시작합니다. 소비된 출정서는 회복되지 않습니다."
                            : "현재 화면을 벗어나 인연 시나리오를 시작합니다.");
    question->SetYes("확인");
    question->ShowPanel();
    co_return co_await WaitForYes(question);
}

int UnitRelationUIUtil::FindLineageNode(int unitId) {
    // Takes the first node of the hero in the table; 0 stands for none, and callers test for more
    // than 0.
    const UnitTreeNode* const node = Rows<UnitTreeNode>().First(&UnitTreeNode::getId, unitId);
    return node ? node->id : 0;
}

void UnitRelationUIUtil::OpenUnitSubmenuPopup(int unitId, bool onlyUnitTree) {
    const Unit* const unit = Rows<Unit>()[unitId];
    if (!unit) return;
    // The returned callback copies type and detail, as it runs on a tap, after this function has
    // ended. The match is therefore checked at the tap and not when the menu opens. A detail of 0,
    // as for a hero without a lineage node, makes the tap do nothing.
    const auto leadTo = [](ShortCutType type, int detail) {
        return [=] {
            if (detail > 0 && !RefuseDuringMatch())
                CommonMissionShortCut::ShortCut(type, detail, {.closeAllPanelPopup = true});
        };
    };
    std::vector<PopupSubMenuButtons::Entry> entries{
        {"장수 계보", leadTo(ShortCutType::SHOW_UNIT_TREE_SPECIFIC, FindLineageNode(unitId))}};
    const bool isOwned = Mine().units->GetUserUnitFromID(unitId) != nullptr;
    // The entry is added even when the hero isn't owned or arena mode is on, but then with an
    // empty callback.
    if (!onlyUnitTree)
        entries.push_back(
            {"장수 관리", isOwned && !TheBattle().isArenaMode()
                              ? engine::Callback<void()>(leadTo(ShortCutType::SHOW_UNIT_INFO, unitId))
                              : engine::Callback<void()>()});
    PopupSubMenuButtons::Show(
        onlyUnitTree ? LocalizedText{"{0} ({1})", unit->name, "미등용"} : LocalizedText(unit->name), entries);
}
