/*
 * Fills a popup with the outcome of an enhancement, from the treasure's present state and the
 * number of levels it moved. The treasure must already stand at its new level, since the earlier
 * one is computed as the present level minus the change. Show picks the title and the part for the
 * outcome, then lets the helpers write stats, passives and returned tickets into objects found by
 * name in the template. The panel opens only after that, and the treasure itself is only read.
 */
#include "heroes/treasures/popup_treasure_enhance_result.h"

#include "core/client_const.h"
#include "core/looks/prefabs_lib.h"
#include "data/tables/items.h"
#include "data/treasure_passives.h"
#include "engine/objects/tween.h"
#include "player/goods/item_stats.h"
#include "player/goods/user_item.h"
#include "ui/construction.h"
#include "ui/widget_util.h"
#include "ui/widgets/goods/item_ui.h"
#include "ui/widgets/heroes/special_state_ui.h"

COMPONENT(PopupTreasureEnhanceResult)

// `change` is how many levels the treasure has gained or lost.
static void ShowStats(const engine::Object& screen, const UserItem& treasure, int change) {
    // Subtracting the change gives the level before: level 7 after a gain of 1 compares with level
    // 6, and level 4 after a loss of 1 compares with level 5. A change of 0 compares the level
    // with itself.
    const TroopStat before = Util::GetTreasurerEnhanceStat(treasure.id, treasure.dbEnhanceLevel() - change),
                    &now = treasure.dbEnhanceStat();
    const TroopStat total = treasure.dbStat();
    // Each name is both the label's name under "Status" and the key to a member. The member is
    // called inte because int is a reserved word.
    constexpr std::pair<const char*, int TroopStat::*> stats[] = {
        {"atk", &TroopStat::atk}, {"def", &TroopStat::def}, {"int", &TroopStat::inte},
        {"agi", &TroopStat::agi}, {"mor", &TroopStat::mor}, {"move", &TroopStat::move}};
    for (const auto& [name, member] : stats) {
        // The arrow measures the enhancement stats alone, while the number before it comes from
        // dbStat. If atk from enhancement goes from 30 to 36 and dbStat gives 136, the label reads
        // 136 with ▲6. A fall is negated, so that ▼ is followed by 6 and not by -6.
        const int rise = now.*member - before.*member;
        Util::SetUILabel(screen.Find("Status/" + std::string(name)),
                         rise > 0   ? LocalizedText("{0} [FF6A5AFF]▲{1}", total.*member, rise)
                         : rise < 0 ? LocalizedText("{0} [6FB6FFFF]▼{1}", total.*member, -rise)
                                    : LocalizedText("{0}", total.*member));
    }
}

static void ShowPassives(const engine::Object& screen, const UserItem& treasure) {
    constexpr engine::Color open, closed{0.5f, 0.5f, 0.5f};
    for (int place = 0; place < ClientConst::maxTreasureEnhancePassive; ++place) {
        const engine::Object* const row = screen.Find("Effects/" + std::to_string(place));
        if (!row) continue;
        const int unlockLevel = Util::GetTreasurePassiveUnlockLevel(place),
                  id = treasure.GetDBEnhancePassiveId(place);
        // A place has three states: locked, open but empty, and open with an effect. The first two
        // share the "LV" name and differ in colour and description. The description tests the lock
        // first, so an id stored at a locked place is not shown.
        const bool isOpen = treasure.CheckEnhancePassiveUnlocked(place);
        if (auto* const icon = row->GetInChildren<EnhancePassiveUI>(true))
            isOpen ? icon->UpdateUI(id) : icon->SetDim();
        Util::SetUILabel(row->Find("Name"), isOpen ? open : closed,
                         isOpen && id > 0 ? LocalizedText(Util::GetTreasureEnhancePassiveName(id))
                                          : LocalizedText("LV {0} {1}", unlockLevel, "강화 효과"));
        Util::SetUILabel(row->Find("Desc"), isOpen ? open : closed,
                         !isOpen  ? LocalizedText("LV {0} {1}", unlockLevel, "강화 필요")
                         : id > 0 ? Util::GetTreasureEnhancePassiveDesc(id, true)
                                  : LocalizedText("활성화"));
    }
}

// The passive that grows with the treasure stands below those that its levels unlock.
static void ShowGrowingPassive(const engine::Object& screen, const UserItem& treasure, int change) {
    // The row number is fixed. Were maxTreasureEnhancePassive above 2, ShowPassives would write to
    // this row too, and this later call would overwrite it.
    const engine::Object* const row = screen.Find("Effects/2");
    if (!row) return;
    const int level = treasure.dbEnhanceLevel();
    if (auto* const icon = row->GetInChildren<EnhancePassiveUI>(true))
        icon->UpdateGrowPassiveUI(treasure.id, level);
    // Describes the growth between the earlier and the present level; an empty text means there
    // was none and is replaced by a word that says so.
    const LocalizedText grows = Util::GetTreasureGrowPassiveDeltaString(
        treasure.itemInfo->tier, treasure.itemInfo->enhanceType, level - change, level);
    Util::SetUILabel(row->Find("Name"), grows.IsEmpty() ? LocalizedText("없음") : grows);
    const int next =
        Util::GetTreasureNextGrowLevel(treasure.itemInfo->tier, treasure.itemInfo->enhanceType, level);
    // A next level above 0 is announced, so 9 gives "+9". Otherwise a passive list at the present
    // level means that growth has ended, and without one the line stays blank.
    Util::SetUILabel(row->Find("Desc"), next > 0 ? LocalizedText("다음 성장: +{0} 강화", next)
                                        : Util::GetTreasureGrowPassiveListId(treasure.id, level) > 0
                                            ? LocalizedText("성장이 끝났습니다.")
                                            : LocalizedText());
}

// What the player gets back of the tickets that were paid.
static std::string PaidBack(int keepers, int guarantees) {
    std::string paidBack;
    const std::pair<int, int> tickets[] = {{ClientConst::treasureEnhanceKeeperId, keepers},
                                           {ClientConst::treasureEnhanceGuaranteeId, guarantees}};
    for (const auto& [itemId, count] : tickets) {
        // A count of 0 skips the table lookup, and an id without a row is left out. Two keepers
        // and no guarantees give one entry without a comma; one of each gives two entries with a
        // comma between them. Nothing returned gives an empty string, which blanks the label.
        const Item* const item = count != 0 ? Rows<Item>()[itemId] : nullptr;
        if (item)
            paidBack +=
                (paidBack.empty() ? "" : ", ") + LocalizedText("{0} {1}개", item->name, count).Build();
    }
    return paidBack;
}

void PopupTreasureEnhanceResult::Show(const std::shared_ptr<UserItem>& treasure, int change, int keepers,
                                      int guarantees) {
    auto* const popup =
        Util::InstantiateOnUIRoot<PopupTreasureEnhanceResult>(PrefabsLib::treasureReinforceResultPopup());
    if (!popup) return;
    const engine::Object& screen = popup->object();
    const int level = treasure->dbEnhanceLevel();
    // A change of 0 shares the failure title with a loss, but shows the "Keep" part instead of
    // "Fail".
    Util::SetUILabel(screen.Find("Title/Label"), change > 0 ? "강화 성공" : "강화 실패");
    // The template has a part for each outcome, of which one is shown.
    const std::string_view outcome = change > 0 ? "Succeed" : change < 0 ? "Fail" : "Keep";
    // Since outcome is a string_view, the comparison is by characters and not by address. The
    // names here must match the template's parts and the values of outcome.
    for (const char* const each : {"Succeed", "Keep", "Fail"})
        Util::SetObjectVisible(screen.Find(each), each == outcome);
    Util::SetUILabel(screen.Find("Name"), {"+{0} {1}", level, treasure->itemInfo->name});
    if (auto* const icon = screen.Find("Treasure")->GetInChildren<ItemUI>(true)) icon->SetUserItem(treasure);

    ShowStats(screen, *treasure, change);
    ShowPassives(screen, *treasure);
    ShowGrowingPassive(screen, *treasure, change);
    Util::SetUILabel(screen.Find("PayBack"), PaidBack(keepers, guarantees));
    popup->ShowPanel();
    // Only a lost level shakes the icon, along the x axis. With the delay of 0.4 and the duration
    // of 0.5, the movement ends 0.9 after it is requested.
    if (engine::Object* const icon = screen.Find("Treasure"); icon && change < 0)
        engine::Tween::ShakePosition(*icon, {10, 0, 0}, {.time = 0.5f, .delay = 0.4f, .isLocal = true});
}
