/*
 * Tells the player whose turn it is and how far the battle has gone. Animate runs a banner from
 * start to end: MakeBanner picks a prefab by battle mode or returns null, FillBanner writes the
 * texts, and after a wait the banner fades and is destroyed. The brawl functions turn a turn
 * number into the texts of its phase and return empty ones elsewhere, which hides the line. Two
 * labels stay on screen and redraw on events. Turns are counted from 0 in runningBattle and shown
 * from 1.
 */
#include "battle/hud/turn_labels.h"

#include "battle/field/arrow_rain.h"
#include "battle/flow/control_flow.h"
#include "battle/show/danger_areas.h"
#include "battle/units/troop_man.h"
#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "core/looks/prefabs_lib.h"
#include "engine/objects/tween.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/widget_util.h"

COMPONENT(LabelTurnSide)
COMPONENT(LabelWhoTurn)
COMPONENT(LabelCurrentTurn)

using EnumData::BattleMode;
using Zorvik::UnitSide;

// Turns of brawls in which another phase begins, counted from 0.
constexpr int releaseTurn = ClientConst::competitionBrawlSupportNonAggressionRelease - 1,
              bloodyStart = ClientConst::competitionBrawlBloodyStartTurn - 1,
              allInStart = ClientConst::competitionBrawlAllInStartTurn - 1;

// ---- The banner

// When units take turns one by one, a turn has one banner for both sides.
engine::Object* LabelTurnSide::MakeBanner() {
    const BattleMode mode = TheBattle().battleMode();
    const int turn = runningBattle.currentTurn;
    if (mode == BattleMode::Competition_Annihilation) {
        if (!Battle::ArrowRain::instance().IsTurnChanged()) return nullptr;
        return Util::InstantiateOnUIRoot(PrefabsLib::m_competitionTurn());
    }
    if (mode == BattleMode::Competition_Brawl || mode == BattleMode::Arena) {
        // The exchange remembers the turn while testing it, so the second side to act in a turn
        // gets no banner. m_shownTurn starts at 0, which makes turn 0 count as shown from the
        // beginning.
        if (std::exchange(m_shownTurn, turn) == turn) return nullptr;
        const bool isFierce = mode == BattleMode::Competition_Brawl && turn >= releaseTurn;
        return Util::InstantiateOnUIRoot(isFierce ? PrefabsLib::m_brawlTurn()
                                                  : PrefabsLib::m_competitionTurn());
    }
    if (runningBattle.currentTurnOwner == UnitSide::OWN)
        return Util::InstantiateOnUIRoot(PrefabsLib::m_playerTurn());
    if (runningBattle.currentTurnOwner == UnitSide::ENEMY)
        return Util::InstantiateOnUIRoot(PrefabsLib::m_enermyTurn());
    // An ally's turn ends up here and passes without a banner.
    return nullptr;
}

static void ShowOrHide(engine::Object* label, const LocalizedText& text) {
    Util::SetObjectVisible(label, !text.IsEmpty());
    if (!text.IsEmpty()) Util::SetUILabel(label, text);
}

static LocalizedText GetTurnInfo() {
    const Battle::ArrowRain& rain = Battle::ArrowRain::instance();
    if (TheBattle().isCompetitionAnnihilationMode() && rain.IsArrowRainTurn()) {
        const auto& stage = rain.stage();
        if (stage.mpDamage == 0)
            return {"화살 공격 피해량: 최대 HP [FFE400]{0}[-]% (치명상 부여)", stage.damage};
        return {"화살 공격 피해량: 최대 HP [FFE400]{0}[-]%, 최대 MP [FFE400]{1}[-]% (치명상 부여)",
                stage.damage, stage.mpDamage};
    }
    return GetBrawlTurnInfo(runningBattle.currentTurn);
}

void LabelTurnSide::FillBanner(const engine::Object& banner) {
    // The texts may lie under this root or directly in the banner; the paths below are the same
    // for both.
    const engine::Object* const inner = banner.Find("LabelTurnSideRoot");
    const engine::Object& texts = inner ? *inner : banner;
    const int turn = runningBattle.currentTurn;
    // For turn 4 this is "4" beside a "5" in Now, the number shown before. The first turn has
    // none.
    Util::SetUILabel(texts.Find("Turn/Pre_Now"), turn > 0 ? std::to_string(turn) : "");
    Util::SetUILabel(texts.Find("Turn/Now"), std::to_string(turn + 1));
    Util::SetUILabel(texts.Find("Turn/All"), std::to_string(runningBattle.turnLimitation()));
    ShowOrHide(texts.Find("Info/Text"), GetTurnInfo());
    ShowOrHide(texts.Find("Desc/Text"), GetBrawlTurnDesc(turn));
    Util::SetUILabel(texts.Find("Weather/Text"), EnumData::GetEnumDescription(runningBattle.weather));
    Util::SetUISprite(texts.Find("Weather/Icon"), "weather_" + EnumName(runningBattle.weather));
}

static void WarnOfTheEnd() {
    // With a limit of 20, turn 16 leaves 3 and brings the first warning, and turn 19 leaves 0, the
    // last turn.
    const int left = runningBattle.turnLimitation() - runningBattle.currentTurn - 1;
    if (left > 3 || runningBattle.currentTurnOwner != UnitSide::OWN) return;
    const LocalizedText text = left == 0 ? LocalizedText("마지막 턴입니다.")
                                         : LocalizedText("전투 종료까지 {0}턴 남았습니다.", left);
    PanelPopupCenterText::ShowCenterMiddle(text, 1, PanelPopupCenterText::Color::red);
}

engine::Routine LabelTurnSide::Animate() {
    if (runningBattle.isBattleStart && runningBattle.currentTurn >= runningBattle.turnLimitation()) co_return;
    const engine::Ref<engine::Object> banner = MakeBanner();
    if (!banner) co_return;
    FillBanner(*banner);
    WarnOfTheEnd();
    constexpr float seen = 1.1f, fading = 0.25f;
    const bool hasArrows = TheBattle().isCompetitionAnnihilationMode() && DangerAreas::Shown();
    if (hasArrows) {
        engine::Object* const desc = banner->Find("LabelTurnSideRoot/Desc/Text");
        // FillBanner has hidden this line, because GetBrawlTurnDesc is empty in this mode.
        // DoArrowRain is given it and sets how long the banner stays.
        Util::SetObjectVisible(desc, true);
        co_await DangerAreas::Shown()->DoArrowRain(desc);
    } else {
        co_await engine::Seconds(seen);
    }
    // The banner may have been destroyed during the wait, so the Ref is tested before each use.
    if (banner) engine::Tween::AlphaTo(*banner, 0, {.time = fading});
    co_await engine::Seconds(fading);
    if (banner) banner->Destroy();
}

// ---- Brawls

LocalizedText GetBrawlTurnDesc(int turn) {
    if (!TheBattle().isCompetitionBrawlMode()) return {};
    using namespace ClientConst;
    if (turn < bloodyStart) return {"혈투 돌입까지 {0}턴 남았습니다.", bloodyStart - turn};
    if (turn < allInStart) return {"혈투 {0}", std::min(turn - bloodyStart + 1, competitionBrawlBloodyMax)};
    // The first two turns of this phase show 1 and later ones the maximum, split at the same turn
    // as in GetBrawlTurnInfo; change both together.
    return {"최후의 전투 {0}", turn <= allInStart + 1 ? 1 : competitionBrawlAllInMax};
}

LocalizedText GetBrawlTurnInfo(int turn) {
    if (!TheBattle().isCompetitionBrawlMode() || turn < releaseTurn) return {};
    if (turn < bloodyStart) return "[00FFFF]각 지휘 부대의 불가침 상태가 해제되며, 이동할 수 있게 됩니다.";
    if (turn < allInStart) {
        // The step is one less than the number GetBrawlTurnDesc shows, with the same cap. Step 0
        // gives 20% and 10%, step 2 gives 40% and 20%.
        const int step = std::min(turn - bloodyStart, ClientConst::competitionBrawlBloodyMax - 1);
        return {"모든 피해량이 {0}%, 명중률이 {1}% 증가합니다.", 20 + 10 * step, 10 + 5 * step};
    }
    if (turn <= allInStart + 1)
        return "모든 장수를 한 번의 공격 및 책략으로 퇴각시킬 수 있게 되며, 선제 공격이 무시됩니다.";
    return "모든 장수의 이동력이 최대치가 되며, 연속 공격과 연속 책략이 부여됩니다.";
}

// ---- Lines that stay

void LabelWhoTurn::OnCreated() {
    ControlFlow& turns = Turns();
    for (engine::Event<>* const event : {&turns.OnTurnOwnerChanged, &turns.OnBattleStart})
        event->Add({this, &LabelWhoTurn::HandleOnTurnOwnerChanged});
    HandleOnTurnOwnerChanged();
}

void LabelWhoTurn::HandleOnTurnOwnerChanged() {
    constexpr std::array texts{"아군 차례", "우군 차례", "적군 차례"};
    constexpr std::array<engine::Color, 3> colors{
        {{0.96f, 0.92f, 0.82f}, {0.78f, 0.62f, 0.9f}, {1, 0.56f, 0.46f}}};
    const UnitSide side = runningBattle.currentTurnOwner;
    // The side is used as an index, so both arrays must keep the order of UnitSide. Values beyond
    // them and sides without units leave the line empty.
    const auto index = static_cast<std::size_t>(side);
    const bool isKnown = index < texts.size() && !TroopMan::instance().GetUnitsBySide(side).empty();
    Util::SetUILabel(&object(), colors[isKnown ? index : 0], isKnown ? texts[index] : "");
}

void LabelCurrentTurn::OnCreated() {
    ControlFlow& turns = Turns();
    for (engine::Event<>* const event :
         {&turns.OnTurnCycleCompleted, &turns.OnTurnLimitationChanged, &turns.OnTurnReverted})
        event->Add({this, &LabelCurrentTurn::HandleOnTurnCompleted});
    HandleOnTurnCompleted();
}

void LabelCurrentTurn::HandleOnTurnCompleted() {
    const int turn = runningBattle.currentTurn, limit = runningBattle.turnLimitation();
    const std::string unit = LocalizedText("턴").Build();
    // A battle that has run out of turns still shows the last one.
    const int shown = limit > 0 ? std::min(turn + 1, limit) : turn + 1;
    // With a limit of 20, turn 4 reads 5/20 and turn 20 still 20/20. A turn below 0 shows nothing,
    // and a limit of 0 or less doesn't cap the number.
    Util::SetUILabel(&object(),
                     turn < 0 ? LocalizedText() : LocalizedText("{0}/{1} {2}", shown, limit, unit));
}
