// Tooltips: a head, a body that scrolls when it is long, and a tail with buttons. They are made of small
// parts (tooltip_parts.h): each shows what it can tell of the subject, and hides when that is nothing.
//
//     Util::ShowTooltip(PrefabsLib::itemTooltip(), {.type = TooltipSubject::Type::Item, .id = itemId});
#pragma once

#include <optional>

#include "core/battle/troop_stat.h"
#include "core/enums/modes.h"
#include "core/enums/shops.h"
#include "data/passive_util.h"
#include "player/goods/reward_info.h"
#include "ui/zorvik_ui_modal_popup.h"

class UserItem;
class UserRuneSlot;
class UserTown;
class UserUnit;
struct ArenaPassiveList;
struct PassiveList;
struct Rune;
struct RuneItemSlot;
struct RunePassive;
struct TreasureEnhancePassive;
struct UserArenaPassive;
struct UserArenaUnit;
struct UserRuneItem;

// What a shop has of an item.
struct TooltipStock {
    EnumData::ShopMode shopMode;
    int amount;                          // -1: as much as anybody wants
    LocalizedText name = {}, kind = {};  // as the shop calls them
};

// A button that whoever shows the tooltip has a use for. The template has it by this name.
struct TooltipButton {
    std::string_view name;
    engine::Callback<void()> onClick;
    bool closes = true;
};

// What a tooltip is about, and whatever the screen knows of that.
struct TooltipSubject {
    CLASS_ENUM(Type, Item, Goods, Unit, Passive, LordEffect, MayorEffect, Rune, BaseStat, RelationPassive,
               ArenaPassive)

    Type type = Type::Item;
    int id = 0;                                    // in its table; a GoodsType; a StatType
    std::shared_ptr<UserUnit> userUnit = nullptr;  // who has it, or could
    std::optional<RewardInfo> reward = {};         // it is one
    int amount = 0;                                // of goods; of an item; by how much a base stat rises
    std::vector<TooltipButton> buttons = {};       // in place of those that the tooltip has by itself

    std::shared_ptr<UserItem> userItem = nullptr;
    std::optional<TroopStat> comparedStat = {};  // of the item in whose place it would come
    std::optional<TooltipStock> stock = {};
    int skinItemId = 0;  // what a hero wears on a picture

    Util::PassiveInUse passive = {};
    const PassiveList* passiveList = nullptr;  // by which a hero learns it
    const TreasureEnhancePassive* enhancePassive = nullptr;
    LocalizedText origin = {};  // where it comes from, before its description

    std::shared_ptr<UserArenaPassive> arenaPassive = nullptr;
    std::shared_ptr<UserArenaUnit> arenaUnit = nullptr;  // who has it at this place, or could
    int arenaPlace = 0;
    EnumData::ArenaPassiveType arenaPassiveType = EnumData::ArenaPassiveType::None;

    std::shared_ptr<UserRuneItem> runeItem = nullptr;  // of the inventory
    std::shared_ptr<UserRuneSlot> runePage = nullptr;  // or on a hero's page, at this place
    int runePlace = 0;
    std::shared_ptr<const RuneItemSlot> wornRune = nullptr;  // or worn by somebody else's hero
    const RunePassive* runePassive = nullptr;                // or of a reward
    const Rune* comparedRune = nullptr;

    bool canUseLordEffect = false;  // the player's lord, on a screen that lets the player use it
    std::shared_ptr<UserTown> userTown = nullptr;  // whose mayor the hero is
};

class TooltipContentsGenerator : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);

    void UpdateTooltip(TooltipSubject subject);

    // What these are about follows from what they are given.
    void UpdateItemTooltip(std::shared_ptr<UserItem> item, std::shared_ptr<UserUnit> userUnit = nullptr);
    void UpdatePassiveTooltip(const PassiveList& entry, std::shared_ptr<UserUnit> userUnit = nullptr);
    void UpdateArenaPassiveTooltip(const ArenaPassiveList& entry, LocalizedText origin = {},
                                   EnumData::ArenaPassiveType type = EnumData::ArenaPassiveType::None);
    void UpdateArenaPassiveTooltip(std::shared_ptr<UserArenaPassive> passive);
    void UpdateLordEffect(std::shared_ptr<UserUnit> userUnit, bool canUse = false);
    void UpdateMayorEffect(std::shared_ptr<UserUnit> userUnit, std::shared_ptr<UserTown> userTown);

    // Lays it out anew in this frame, once.
    void UpdatePosition() { m_repositionNow = true; }

    void OnLateUpdate() override;
    void OnDestroyed() override { Follow(nullptr); }

private:
    void Fill();
    void Follow(std::shared_ptr<UserItem> item);
    void LayOut();

    TooltipSubject m_subject;
    std::shared_ptr<UserItem> m_followed;  // shown anew whenever it changes
    bool m_repositionNow = false;
    // A tooltip that is a part of a screen keeps its place, and its body's height.
    bool forInPanel = false;
    int bodyHeightInPanel = 372;
};

namespace Util {

// Over everything else; none without the template.
TooltipContentsGenerator* ShowTooltip(const engine::Object* tooltipPrefab);
void ShowTooltip(const engine::Object* tooltipPrefab, TooltipSubject subject);

}  // namespace Util
