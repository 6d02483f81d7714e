/*
 * Fills the parts of a panel that describe one instance, finding them by their names and showing
 * or hiding them by the table's row and the player's record. The record may be null, which leaves
 * the time limit empty and the stamps unset. Show() writes title and table, then lays the table
 * out and scrolls it back; ShowStamps() works on its own parts of the panel and can be called
 * apart from it.
 */
#include "modes/instances/instance_details.h"

#include "core/client_const.h"
#include "core/game_time.h"
#include "data/tables/instances.h"
#include "engine/widgets/grid.h"
#include "engine/widgets/scroll_view.h"
#include "net/server_time.h"
#include "player/goods/user_subscriptions.h"
#include "player/missions/user_instance.h"
#include "player/my_user_data.h"
#include "ui/reward_grid.h"
#include "ui/ui_label_localized.h"
#include "ui/widget_util.h"

void InstanceDetails::ResetScroll(const engine::Object* list) {
    if (auto* const scroll = list ? list->Get<engine::ScrollView>() : nullptr) scroll->ResetPosition();
}

static void ShowRewards(const engine::Object& list, const Instance& row) {
    const float bonus = Mine().subScriptions->GetInstanceBonus(EnumData::EventType{row.eventType});
    Util::SetObjectVisible(list.Find("title_Bonus"), bonus > 1);
    Util::AddRewardUI(list.Find("Scroll View/Grid"), RewardInfo::GetRewardInfos(&row, bonus),
                      {.scale = 0.8f, .showsRange = true});
    InstanceDetails::ResetScroll(list.Find("Scroll View"));
}

// A negative code sets no days.
static void ShowDays(const engine::Object& days, int code) {
    // The order has to follow DayOfWeek, as the index is turned into a day below: 0 is Sun, 6 is
    // Sat.
    constexpr const char* names[] = {"Sun", "Mon", "Tue", "Wed", "Thu", "Fri", "Sat"};
    constexpr engine::Color open{1, 204 / 255.f, 0}, closed{96 / 255.f, 80 / 255.f, 15 / 255.f};
    const DayOfWeek today = Util::CalcDayOfWeek(ServerTime::Now());
    for (int i = 0; i < 7; ++i) {
        engine::Object* const day = days.Find(names[i]);
        if (!day) continue;
        const bool isOpen = code < 0 || Util::IsValidWeekDay(DayOfWeek{i}, code);
        Util::SetLabelColor(day, isOpen ? open : closed);
        Util::SetObjectVisible(day->Find("today"), today == DayOfWeek{i});
    }
}

// Steps that share a name are numbered.
static LocalizedText NumberedName(const Instance& row) {
    // A rank alone isn't enough: rows named A with ranks 1 and 2 become "A 1" and "A 2", while a
    // lone A with rank 1 stays "A".
    const bool hasSteps = row.rank > 0 && std::ranges::count(Rows<Instance>(), row.name, &Instance::name) > 1;
    return hasSteps ? LocalizedText("{0} {1}", row.name, row.rank) : LocalizedText(row.name);
}

void InstanceDetails::Show(const engine::Object& list, const Instance& row, const UserInstance* record,
                           const LocalizedText& condition) {
    Util::SetUILabel(list.Find("Title"), NumberedName(row));
    const engine::Object* const table = list.Find("Scroll View/Table");
    if (!table) return;
    const auto showTime = [&](const std::string& name, bool isShown, LocalizedText text) {
        Util::SetObjectVisible(table->Find("Timebg/" + name), isShown);
        Util::SetUILabel(table->Find("Timebg/" + name + "Value"), isShown ? std::move(text) : "");
    };
    // An expiry set in the row goes before an end date of the record; with neither, or without a
    // record, the text stays empty and showTime hides the part.
    const std::string left = record && row.expire >= 1        ? record->remainedTimeString()
                             : record && record->hasTimeLimit ? record->remainEndDateString()
                                                              : "";
    showTime("TimeExpire", !left.empty(), left);
    showTime("Time", row.time >= 1, {"약 {0}분", row.time});

    engine::Object* const rewards = table->Find("ItemList");
    Util::SetObjectVisible(rewards, row.reward0 >= 1);
    if (rewards && row.reward0 >= 1) ShowRewards(*rewards, row);
    if (engine::Object* const description = table->Find("Label")) {
        Util::SetUILabel(description, row.desc);
        if (auto* const label = description->Get<UILabelLocalized>()) label->LocalizeNow();
    }
    if (const engine::Object* const days = table->Find("Day")) ShowDays(*days, row.weekday);
    // A condition takes the place of the rank: with minRank 12 and no condition the label reads
    // "Rank 12".
    Util::SetObjectVisible(table->Find("Rankbg"), row.minRank >= 1 || !condition.IsEmpty());
    Util::SetUILabel(table->Find("Rankbg/LabelIcon"),
                     condition.IsEmpty() ? LocalizedText("Rank {0}", row.minRank) : condition);
    // The layout comes after the parts are shown, hidden and filled, or it would arrange them by
    // their former state.
    if (auto* const layout = table->Get<engine::Table>()) layout->Reposition();
    ResetScroll(list.Find("Scroll View"));
}

void InstanceDetails::ShowStamps(const engine::Object& panel, const Instance& row,
                                 const UserInstance* record) {
    // With 2 stamps, Slot0 and Slot1 get the first sprite and later slots the second; without a
    // record all get the second.
    for (int i = 0; i < ClientConst::MAX_MISSION_SEAL; ++i)
        Util::SetUISprite(panel.Find("AutoClear/Slot" + std::to_string(i) + "/Get"),
                          record && i < record->stamp ? "battle_v_seal_s" : "battle_v_seal_d");
    using AutoClearState = UserInstance::AutoClearState;
    // The first test that fits wins, and the order counts: the third one catches a null record, so
    // the fourth can use it.
    const std::string_view state = record && record->IsCleared()        ? "Done"
                                   : row.autoClear != 1                 ? "Disable"
                                   : !record || !record->HasAllStamps() ? "False"
                                   : record->GetAutoClearState() == AutoClearState::NotEnoughTicket ? "Ticket"
                                                                                                    : "True";
    // The names have to match the five results above, so that just the one that fits is shown.
    for (const char* const each : {"Done", "Disable", "False", "True", "Ticket"})
        Util::SetObjectVisible(panel.Find(Format("AutoClearState/{0}", each)), state == each);
}
