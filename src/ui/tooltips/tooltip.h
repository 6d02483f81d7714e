// Tooltips have a head, a body that scrolls when it is long, and a tail with buttons. They are made of small
// parts (tooltip_parts.h), each of which hides when it has nothing to tell of the subject.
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

// A shop's stock of an item.
struct TooltipStock {
    EnumData::ShopMode shopMode;
    int amount;                          // -1: no limit
    LocalizedText name = {}, kind = {};  // the shop's texts
};

// A button that the screen adds to a tooltip. Its name is that of the button in the template.
struct TooltipButton {
    std::string_view name;
    engine::Callback<void()> onClick;
    bool closes = true;
};

// The subject of a tooltip, with everything that the screen knows of it.
struct TooltipSubject {
    CLASS_ENUM(Type, Item, Goods, Unit, Passive, LordEffect, MayorEffect, Rune, BaseStat, RelationPassive,
               ArenaPassive)

    Type type = Type::Item;
    int id = 0;                                    // an id of the type's table, a GoodsType or a StatType
    std::shared_ptr<UserUnit> userUnit = nullptr;  // the hero who has the subject, or could
    std::optional<RewardInfo> reward = {};         // set when the subject is a reward
    int amount = 0;                                // the number of goods or items, or the rise of a base stat
    std::vector<TooltipButton> buttons = {};       // replace the tooltip's own buttons

    std::shared_ptr<UserItem> userItem = nullptr;
    std::optional<TroopStat> comparedStat = {};  // stats of the item that would be replaced
    std::optional<TooltipStock> stock = {};
    int skinItemId = 0;  // the skin of the hero in the picture

    Util::PassiveInUse passive = {};
    const PassiveList* passiveList = nullptr;  // the entry by which a hero learns the passive
    const TreasureEnhancePassive* enhancePassive = nullptr;
    LocalizedText origin = {};  // a text before the description, which tells where it comes from

    std::shared_ptr<UserArenaPassive> arenaPassive = nullptr;
    // the unit that has the passive at arenaPlace, or could
    std::shared_ptr<UserArenaUnit> arenaUnit = nullptr;
    int arenaPlace = 0;
    EnumData::ArenaPassiveType arenaPassiveType = EnumData::ArenaPassiveType::None;

    std::shared_ptr<UserRuneItem> runeItem = nullptr;  // a rune of the inventory
    std::shared_ptr<UserRuneSlot> runePage = nullptr;  // a rune on a hero's page, at runePlace
    int runePlace = 0;
    std::shared_ptr<const RuneItemSlot> wornRune = nullptr;  // a rune of another player's hero
    const RunePassive* runePassive = nullptr;                // the passive of a rune that is a reward
    const Rune* comparedRune = nullptr;

    bool canUseLordEffect = false;                 // the screen lets the player use the effect
    std::shared_ptr<UserTown> userTown = nullptr;  // the town whose mayor the hero is
};

class TooltipContentsGenerator : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);

    void UpdateTooltip(TooltipSubject subject);

    // The functions UpdateItemTooltip to UpdateMayorEffect find out the subject's type by their arguments.
    void UpdateItemTooltip(std::shared_ptr<UserItem> item, std::shared_ptr<UserUnit> userUnit = nullptr);
    void UpdatePassiveTooltip(const PassiveList& entry, std::shared_ptr<UserUnit> userUnit = nullptr);
    void UpdateArenaPassiveTooltip(const ArenaPassiveList& entry, LocalizedText origin = {},
                                   EnumData::ArenaPassiveType type = EnumData::ArenaPassiveType::None);
    void UpdateArenaPassiveTooltip(std::shared_ptr<UserArenaPassive> passive);
    void UpdateLordEffect(std::shared_ptr<UserUnit> userUnit, bool canUse = false);
    void UpdateMayorEffect(std::shared_ptr<UserUnit> userUnit, std::shared_ptr<UserTown> userTown);

    // Lays the tooltip out anew in this frame.
    void UpdatePosition() { m_repositionNow = true; }

    void OnLateUpdate() override;
    void OnDestroyed() override { Follow(nullptr); }

private:
    void Fill();
    void Follow(std::shared_ptr<UserItem> item);
    void LayOut();

    TooltipSubject m_subject;
    std::shared_ptr<UserItem> m_followed;  // the item whose changes update the tooltip
    bool m_repositionNow = false;
    // A tooltip that is a part of a screen keeps its place, and its body's height.
    bool forInPanel = false;
    int bodyHeightInPanel = 372;
};

namespace Util {

// Shows a tooltip over everything else; none without its template.
TooltipContentsGenerator* ShowTooltip(const engine::Object* tooltipPrefab);
void ShowTooltip(const engine::Object* tooltipPrefab, TooltipSubject subject);

}  // namespace Util
