// The paragraph in which a tooltip explains its subject.
#include "data/item_kinds.h"
#include "data/tables/items.h"
#include "data/tables/lords.h"
#include "data/tables/passives.h"
#include "data/tables/runes.h"
#include "data/tables/treasures.h"
#include "data/tables/units.h"
#include "data/treasure_passives.h"
#include "player/goods/goods.h"
#include "player/goods/rune_util.h"
#include "player/units/effect_bonus.h"
#include "player/units/user_unit.h"
#include "ui/tooltips/tooltip_parts.h"
#include "ui/ui_label_localized.h"

using EnumData::GoodsType;

namespace {

// A missing row gives an empty text, which Explanation() takes as nothing to show.
template <class Row>
Text DescOf(const Row* row) {
    return row ? row->desc : Text();
}

// Goods that stand for an item have its description, all others their name and amount.
LocalizedText DescOfGoods(const TooltipSubject& subject) {
    const GoodsType type{subject.id};
    // Two kinds of goods are looked up as items, and just when the subject carries a reward. If
    // the item has no row, name and amount are used as well.
    const bool hasItem = type == GoodsType::GuildPoint || type == GoodsType::Trace;
    const Item* const item = hasItem && subject.reward ? Rows<Item>()[Util::GoodTypeToItemID(type)] : nullptr;
    return item ? LocalizedText(item->desc) : TooltipParts::NameGoods(subject);
}

// With a hero, valueOf supplies the number for the description's placeholder; without one the
// description is passed on with no value.
template <class Row>
LocalizedText DescOfEffect(const Row* effect, const UserUnit* hero, int (*valueOf)(const UserUnit&)) {
    return hero ? LocalizedText{DescOf(effect), valueOf(*hero)} : LocalizedText(DescOf(effect));
}

LocalizedText DescOf(const TooltipSubject& subject) {
    const UserUnit* const hero = subject.userUnit.get();
    switch (subject.type) {
        using enum TooltipSubject::Type;
        case Item:
            // Inside the switch the bare names are the enumerators, so the table types need the
            // leading "::".
            return DescOf(Rows<::Item>()[subject.id]);
        case Goods:
            return DescOfGoods(subject);
        case Unit: {
            // The description belongs to the hero behind the unit, so two rows are looked up, and
            // either may be missing.
            const ::Unit* const unit = Rows<::Unit>()[subject.id];
            return unit ? DescOf(Rows<::Hero>()[unit->heroId]) : Text();
        }
        case LordEffect:
            return DescOfEffect(Rows<::LordEffect>()[subject.id], hero, Util::GetLordEffectValue);
        case MayorEffect:
            return DescOfEffect(Rows<::MayorEffect>()[subject.id], hero, Util::GetMayorEffectValue);
        case Rune:
            return DescOf(Rows<::Rune>()[subject.id]);
        case BaseStat:
            // std::to_string brings the minus but no plus: 15 becomes "+15", -3 stays "-3" and 0
            // stays "0".
            return {"{0} {1}", Util::GetItemStatLabel(EnumData::StatType{subject.id}),
                    (subject.amount > 0 ? "+" : "") + std::to_string(subject.amount)};
        case ArenaPassive:
            return Util::GetPassiveDesc(subject.passive, false, true);
        case Passive:
        case RelationPassive:
            // The order decides: a rune page with a hero comes first, then an enhancing passive,
            // then a list, and the single passive is what remains.
            if (hero && subject.runePage)
                return Util::GetRunePassiveFullDesc(*hero, subject.id, subject.passive.val);
            return subject.enhancePassive ? Util::GetTreasureEnhancePassiveDesc(subject.enhancePassive->id)
                   : subject.passiveList  ? Util::GetPassiveDescByList(subject.passiveList->id)
                                          : Util::GetPassiveDesc(subject.passive);
    }
    // Reached by types without a case; the empty text makes Explanation() return false.
    return {};
}

}  // namespace

bool TooltipParts::Explanation(engine::Object& part, const TooltipSubject& subject) {
    auto* const label = part.GetInChildren<UILabelLocalized>(true);
    const LocalizedText desc = DescOf(subject);
    // Returns before the label is touched, so false means that nothing was written.
    if (!label || desc.IsEmpty()) return false;
    // The origin opens the paragraph and the description is appended to it, so the order of the
    // two calls matters.
    label->SetContext(subject.origin);
    label->Append(desc);
    return true;
}
