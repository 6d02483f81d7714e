/*
 * Fills a label with an item's stats and then its passives. The lines are gathered first and
 * written afterwards, so that line breaks stand only between them.
 */
#include "ui/item_texts.h"

#include "core/scene_util.h"
#include "data/item_kinds.h"
#include "data/passive_util.h"
#include "data/tables/items.h"
#include "player/goods/item_stats.h"
#include "ui/ui_label_localized.h"

void Util::SetItemStat(engine::Object* object, int itemID, int itemLevel, int lineNumLimit) {
    auto* const label = GetSpecificComponent<UILabelLocalized>(object);
    const Item* const item = Rows<Item>()[itemID];
    if (!label || !item) return;
    // -2 gives 255 lines, -1 and 0 give none, and 3 gives 3.
    const auto limit = static_cast<std::size_t>(lineNumLimit < -1 ? 255 : std::max(0, lineNumLimit));
    std::vector<LocalizedText> lines;
    // Level 1 decides whether a stat is listed, the item's level which value is shown: 5 at level
    // 1 and 12 now reads 12. Stats from MOVE on are left out.
    const TroopStat base = GetItemBaseStat(*item, 1), now = GetItemBaseStat(*item, itemLevel);
    for (int i = 0; i < ToInt(EnumData::StatType::MOVE) && lines.size() < limit; ++i)
        if (base[i] >= 1) lines.push_back({"{0}: {1}", GetItemStatLabel(EnumData::StatType{i}), now[i]});
    if (lines.size() < limit)
        for (std::size_t i = 0; i < static_cast<std::size_t>(item->passive.size()); ++i)
            if (item->passive[i] >= 1) {
                // The two lists belong together by index: passiveVal[i] is the value of
                // passive[i].
                const int value = item->passiveVal[i];
                lines.push_back({"{0}: ({1})", GetPassiveName(item->passive[i], value), value});
            }
    label->SetContext({});
    for (std::size_t i = 0; i < lines.size(); ++i) {
        if (i > 0) label->AppendLine();
        label->Append(std::move(lines[i]));
    }
}
