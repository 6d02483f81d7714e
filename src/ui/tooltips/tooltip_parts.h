// The parts of tooltips. A template puts one of them on an object by its name here:
//     <TooltipComponent part="ItemHead"/>
#pragma once

#include "ui/tooltips/tooltip.h"

class TooltipComponent : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    // Fills the part's widgets, or hides the part when it has nothing to tell.
    void UpdateComponent(const TooltipSubject& subject) const;

private:
    std::string m_part;
};

// The functions of the parts. Each fills the widgets below an object, and answers whether it has anything to
// tell.
namespace TooltipParts {

using Part = bool(engine::Object& part, const TooltipSubject& subject);

Part ItemHead, GoodsHead, UnitHead, PassiveHead, RuneHead, LeaderEffectHead;
Part Explanation, ArenaPassiveKind, ItemStat, ItemWearJobType, ItemSP, ItemEquipUnit, PassiveTerms,
    TreasureReinforcePassive, RuneAction, UnitStat, UnitSubRewards, LordEffectTime, MayorEffectByDefenseDeck;
Part Buttons, ItemButtons, PassiveButtons, LordEffectButton;

// ---- Functions that parts share

void Close(const engine::Object& part);                  // closes the tooltip
LocalizedText NameGoods(const TooltipSubject& subject);  // the name of goods with their amount
bool Wears(const UserUnit& hero, const UserItem& item);
// Shows a passive: its picture in "Slot", its name in "SPName", its kind in "SPType", and its description in
// "Desc".
void ShowPassive(const engine::Object& lines, int passiveId, int value, LocalizedText desc);
// Shows the levels that a passive demands of a hero, in red until the hero has reached them.
void ShowTerms(const engine::Object& part, const UserUnit& hero, int level, int jobLevel);

// The buttons of a tooltip's tail, which are hidden until they are offered. The screen's own buttons come
// first.
class Tail {
public:
    Tail(engine::Object& object, const TooltipSubject& subject);
    void Offer(std::string_view name, engine::Callback<void()> onClick, LocalizedText label = {});
    bool HasButtons();  // also lays out the buttons

private:
    engine::Object& m_object;
    bool m_hasButtons = false;
};

}  // namespace TooltipParts
