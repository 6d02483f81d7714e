/*
 * Supplies the level popup with the numbers of a rune's passive and sends the chosen level to the
 * server. PopupLevelPlus is the frame: the overrides tell it the current level, the price and the
 * payable limit, and Request carries out the result. All of them look the rune up through m_place,
 * so after ApplyRunes they work with the new data. Levels and souls share one scale, as a soul is
 * worth one point of experience.
 */
#include "heroes/runes/popup_rune_reinforce.h"

#include "core/looks/prefabs_lib.h"
#include "data/level_util.h"
#include "data/passive_util.h"
#include "data/tables/passives.h"
#include "data/tables/runes.h"
#include "net/http_request.h"
#include "player/goods/goods.h"
#include "player/goods/rune_util.h"
#include "player/goods/user_runes.h"
#include "player/my_user_data.h"
#include "player/units/user_unit.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/widget_util.h"
#include "ui/widgets/heroes/rune_slot_ui.h"

COMPONENT(PopupRuneReinforce)

void PopupRuneReinforce::ShowPopup(const RuneUtil::Place& place) {
    // Opened only for an occupied place, because GetTarget and the other overrides dereference the
    // rune without a test.
    auto* const popup = place.rune()
                            ? Util::InstantiateOnUIRoot<PopupRuneReinforce>(PrefabsLib::popupRuneUpgrade())
                            : nullptr;
    if (!popup) return;
    popup->m_place = place;
    popup->ShowPanel();
}

// ---- The rune's level. Its experience counts from the first level on.

PopupLevelPlus::Target PopupRuneReinforce::GetTarget() const {
    const RuneItemSlot& rune = *m_place.rune();
    // The rune stores its total experience, while the popup gets the part within the level. If
    // level 3 starts at 300 and level 4 at 500, a rune with 350 is shown as 50 of 200.
    const auto [start, length] = GetExpOfLevel(rune.dbLevel);
    return {.name = rune.nameWithPrefix(),
            .level = rune.dbLevel,
            .exp = rune.exp - start,
            .needExp = length,
            .maxLevel = LevelUtil::GetRuneMaxLevel(rune.runePd->tier)};
}
std::pair<int, int> PopupRuneReinforce::GetExpOfLevel(int level) const {
    const int tier = m_place.rune()->runePd->tier;
    const int start = LevelUtil::GetRunePassiveExp(level, tier);
    // The length is kept at 1 or more, so it can serve as a divisor even where the next level adds
    // nothing, as may happen at the top.
    return {start, std::max(1, LevelUtil::GetRunePassiveExp(level + 1, tier) - start)};
}
std::vector<PopupLevelPlus::Means> PopupRuneReinforce::GetMeans() const {
    Means souls;
    souls.type = IdType::Item;
    // The rune's own row names the item, so the kind of souls depends on the rune. It is the
    // single means offered.
    souls.id = m_place.rune()->runePd->reinforceType;
    return {souls};
}
int PopupRuneReinforce::GetLevelUpCost(int toLevel, const Means&) const {
    const RuneItemSlot& rune = *m_place.rune();
    // The price of the whole way from the present experience, not of one step. With 350 points and
    // level 5 starting at 800, reaching it costs 450, and progress within the current level is
    // credited.
    return LevelUtil::GetRunePassiveExp(toLevel, rune.runePd->tier) - rune.exp;
}
int PopupRuneReinforce::GetPayableLevel(const Target& target) const {
    // Climbs one level at a time and stops at the first that is too dear. At 350 points, with
    // thresholds 500 and 800, 200 souls pay for level 4 (150) but not for 5 (450). If nothing is
    // affordable, the current level is returned.
    int limit = target.level;
    while (limit < target.maxLevel && GetLevelUpCost(limit + 1, means()) <= Util::GetItemCount(means().id))
        ++limit;
    return limit;
}
PopupLevelPlus::Words PopupRuneReinforce::GetWords() const {
    return {.action = "강화", .question = "보패 강화", .done = "효과가 강화되었습니다."};
}
const engine::Object* PopupRuneReinforce::GetEffect() const { return PrefabsLib::itemReinforceEffect(); }
// The popup shows the price already, so no further question is asked.
engine::RoutineOf<bool> PopupRuneReinforce::Confirm(Means means, int cost) {
    // Having exactly the price is enough. A false result comes with its own message.
    const bool canPay = Util::GetItemCount(means.id) >= cost;
    if (!canPay) PanelPopupCenterText::Show("영혼이 부족합니다.", 1.6f);
    co_return canPay;
}

void PopupRuneReinforce::UpdateUI() {
    // Must come before the base class's update, which may call overrides that dereference the
    // rune.
    if (!m_place.rune()) return ClosePanel();  // the rune was removed meanwhile
    PopupLevelPlus::UpdateUI();
    const auto& page = Mine().userRuneSlots->GetPage(m_place.hero->id, m_place.page);
    if (const auto* const icon = object().GetInChildren<RuneSlotUI>(true))
        icon->SetUserRune(page, m_place.number);
    const RuneItemSlot& rune = *m_place.rune();
    Util::SetUILabel(object().Find("Passive"),
                     Util::GetPassiveName(rune.runePassiveInfo->passive, rune.dbPassiveValue()));
    // At the highest level there is no higher one to choose, so the effect text is filled in from
    // here. OnTarget then hides "Next".
    if (rune.dbLevel >= LevelUtil::GetRuneMaxLevel(rune.runePd->tier)) OnTarget(rune.dbLevel);
}

// Shows the passive's effect on the hero, now and at the chosen level.
void PopupRuneReinforce::OnTarget(int toLevel) const {
    const RuneItemSlot& rune = *m_place.rune();
    const Passive* const passive = Rows<Passive>()[rune.runePassiveInfo->passive];
    if (!passive) return;
    const auto tell = [&](const char* label, int level) {
        // The values start at level 1, so level 3 reads index 2. A level beyond the list gives 0.
        const int value = rune.runePassiveInfo->val.Get(static_cast<std::size_t>(level) - 1, 0);
        Util::SetUILabel(object().Find(label),
                         Util::GetRunePassiveShortDesc(*m_place.hero, *passive, value, level));
    };
    tell("Now", rune.dbLevel);
    Util::SetUILabel(object().Find("Target"), {"효과 LV.{0}로 강화하시겠습니까?", toLevel});
    Util::SetObjectVisible(object().Find("Next"), toLevel > rune.dbLevel);
    if (toLevel > rune.dbLevel) tell("Next", toLevel);
}

engine::RoutineOf<bool> PopupRuneReinforce::Request(int toLevel, Means, int) {
    // The server is told the page by its srl, with 0 if the player's data has no such page.
    const auto& page = Mine().userRuneSlots->GetPage(m_place.hero->id, m_place.page);
    const Reply reply =
        co_await HttpRequest::SendAndWait("/rune/reinforceRune", {{"unitId", m_place.hero->id},
                                                                  {"runeSlotSrl", page ? page->Srl : 0},
                                                                  {"runeSlotId", m_place.number},
                                                                  {"targetLevel", toLevel}});
    // The error has been shown by now. Returning false before ApplyRunes leaves the local runes as
    // they were.
    if (RuneUtil::ShowResponseError(reply)) co_return false;
    RuneUtil::ApplyRunes();
    co_return true;
}
