/*
 * Builds a popup with one row for each received rune, using the prefab that the caller chose for
 * the occasion. The runes must already be in the player's inventory, because rewards carry only
 * ids and the details are looked up there. The callback is handed to the popup and runs when it
 * closes.
 */
#include "heroes/runes/popup_rune_reward.h"

#include "core/looks/prefabs_lib.h"
#include "engine/widgets/grid.h"
#include "player/goods/user_runes.h"
#include "player/my_user_data.h"
#include "ui/construction.h"
#include "ui/tooltips/tooltip.h"
#include "ui/widget_util.h"
#include "ui/widgets/heroes/rune_slot_ui.h"

COMPONENT(PopupRuneReward)

void PopupRuneReward::Show(const engine::Object* original, const std::vector<RewardInfo>& rewards,
                           engine::Callback<void()> callback) {
    auto* const popup = Util::InstantiateOnUIRoot<PopupRuneReward>(original);
    // Without a popup nothing could be closed later, so the callback runs at once and the caller's
    // sequence goes on.
    if (!popup) return callback();
    popup->m_callback = std::move(callback);
    engine::Object* const grid = popup->object().Find("Grid");
    for (const RewardInfo& reward : rewards) {
        const auto& rune = Mine().userRuneItems->GetUserRuneItem(reward.id, reward.passiveId);
        // A reward that isn't found in the inventory gets no row, and the others are still shown.
        engine::Object* const row = rune ? Util::InstantiateOn(PrefabsLib::RuneCompose(), grid) : nullptr;
        if (!row) continue;
        Util::SetUILabel(row->Find("RuneName"), rune->nameWithPrefix());
        const auto* const place = row->GetInChildren<RuneSlotUI>(true);
        if (!place) continue;
        // Set before the rune is assigned, so that the icon is drawn without its description.
        if (RuneUI* const icon = place->runeUI()) icon->showDesc = false;
        place->SetUserRuneItem(rune);
        // The rune is captured by value. The reference above belongs to this loop and must not be
        // used by a later click.
        place->SetOnClick([rune] {
            Util::ShowTooltip(PrefabsLib::runeTooltip(),
                              {.type = TooltipSubject::Type::Rune, .id = rune->id, .runeItem = rune});
        });
    }
    // The rows are arranged once, after the last has been added.
    if (grid) grid->Get<engine::Grid>()->Reposition();
    popup->ShowPanel();
}

void PopupRuneCreate::Show(const std::vector<RewardInfo>& rewards, engine::Callback<void()> callback) {
    PopupRuneReward::Show(PrefabsLib::PopupRuneCreate(), rewards, std::move(callback));
}
void PopupRuneCombine::Show(const std::vector<RewardInfo>& rewards, engine::Callback<void()> callback) {
    PopupRuneReward::Show(PrefabsLib::PopupRuneCombine(), rewards, std::move(callback));
}
