// The parts of tooltips. A template puts one of them on an object by its name here:
//     <TooltipComponent part="ItemHead"/>
#pragma once

#include "ui/tooltips/tooltip.h"

class TooltipComponent : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    // Shows it on the widgets of its object, or hides that.
    void UpdateComponent(const TooltipSubject& subject) const;

private:
    std::string m_part;
};

// Each fills the widgets below an object, and answers whether it has anything to tell.
namespace TooltipParts {

using Part = bool(engine::Object& part, const TooltipSubject& subject);

Part ItemHead, GoodsHead, UnitHead, PassiveHead, RuneHead, LeaderEffectHead;
Part Explanation, ArenaPassiveKind, ItemStat, ItemWearJobType, ItemSP, ItemEquipUnit, PassiveTerms,
    TreasureReinforcePassive, RuneAction, UnitStat, UnitSubRewards, LordEffectTime, MayorEffectByDefenseDeck;
Part Buttons, ItemButtons, PassiveButtons, LordEffectButton;

// ---- What they share

void Close(const engine::Object& part);                  // the tooltip
LocalizedText NameGoods(const TooltipSubject& subject);  // and how much there is of them
bool Wears(const UserUnit& hero, const UserItem& item);
// A passive by its picture "Slot", its name "SPName", its kind "SPType" and "Desc".
void ShowPassive(const engine::Object& lines, int passiveId, int value, LocalizedText desc);
// What a hero needs for a passive: red until it has come so far.
void ShowTerms(const engine::Object& part, const UserUnit& hero, int level, int jobLevel);

// The buttons of a tail: hidden until they are offered. Those of the screen come first.
class Tail {
public:
    Tail(engine::Object& object, const TooltipSubject& subject);
    void Offer(std::string_view name, engine::Callback<void()> onClick, LocalizedText label = {});
    bool HasButtons();  // puts them in order

private:
    engine::Object& m_object;
    bool m_hasButtons = false;
};

}  // namespace TooltipParts
