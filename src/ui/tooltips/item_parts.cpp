// The parts of tooltips about items: their worth, their wearers and their effects.
#include "battle/deck/battle_modes.h"
#include "core/battle/scene_data_pipe.h"
#include "core/loaded_scene_check_util.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sprites_lib.h"
#include "core/scene_util.h"
#include "core/texts/number_util.h"
#include "data/item_kinds.h"
#include "data/tables/items.h"
#include "data/tables/passives.h"
#include "data/tables/runes.h"
#include "data/tables/treasures.h"
#include "data/tables/units.h"
#include "data/treasure_passives.h"
#include "engine/widgets/grid.h"
#include "net/http_request.h"
#include "player/contests/arena_own_data.h"
#include "player/contests/user_arena_units.h"
#include "player/goods/goods.h"
#include "player/goods/user_items.h"
#include "player/goods/user_runes.h"
#include "player/goods/user_treasures.h"
#include "player/land/user_battle_fields.h"
#include "player/my_user_data.h"
#include "player/units/user_unit_passives.h"
#include "player/units/user_units.h"
#include "player/user_data_set.h"
#include "player/user_options.h"
#include "pvp/battlefield/battle_field_defence_controller.h"
#include "social/board/panel_board.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_2buttons.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/tooltips/tooltip_parts.h"
#include "ui/widget_util.h"
#include "ui/widgets/goods/good_ui.h"
#include "ui/widgets/goods/item_ui.h"
#include "ui/widgets/heroes/special_state_ui.h"
#include "ui/widgets/heroes/unit_ui.h"

using EnumData::GoodsType;
using EnumData::RuneMainStat;
using EnumData::ShopMode;
using Type = TooltipSubject::Type;

namespace {

// The id is looked up only for items, so goods or a rune whose id equals an item's give null.
const Item* RowOf(const TooltipSubject& subject) {
    return subject.type == Type::Item ? Rows<Item>()[subject.id] : nullptr;
}
// Serials of other players' items can equal the player's, so the items themselves are compared.
bool IsMine(const UserItem& item) { return (*Mine().items)[item.srl].get() == &item; }

// ---- Amounts

struct Count {
    // An empty text hides its label in ShowCount.
    LocalizedText title, count, owned = {};
};

// Counts what the player has at hand: for equipment the pieces that nobody wears, for passive
// points the current points with negative values raised to 0, for the rest the whole amount.
int OwnedOf(const Item& item) {
    const MyUserData& mine = Mine();
    return item.itemType == ToInt(EnumData::ItemType::PASSIVE_POINT)
               ? std::max(0, mine.userUnitPassiveInfo->current_point)
           : Util::IsEquip(&item) ? mine.items->GetItemCountNotEquipped(item.id)
                                  : mine.items->GetItemCount(item.id);
}

Count CountIn(const TooltipStock& stock, const Item& item) {
    const LocalizedText owned{"{0} : ", "보유"}, inStock{"{0} : ", "재고"};
    // An amount of -1 stands for unlimited stock. In the default case below, -1 gives "unlimited",
    // 0 "sold out" and 30 "30", each with the owned amount in brackets behind it.
    const LocalizedText inStore =
        stock.amount == -1 ? LocalizedText("무제한") : LocalizedText(std::to_string(stock.amount));
    switch (stock.shopMode) {
        case ShopMode::MATERIAL:
            return {owned, std::to_string(OwnedOf(item))};
        case ShopMode::SELL:
            return {owned, inStore};
        case ShopMode::EXCHANGE:
            // An empty Count hides the three labels, so an exchange with a negative amount shows
            // nothing, while 0 is still shown.
            return stock.amount < 0 ? Count() : Count{inStock, Util::Commify(stock.amount)};
        default:
            return {inStock,
                    stock.amount == 0 ? LocalizedText("품절") : inStore,
                    {"({0}개 보유중)", Util::Commify(OwnedOf(item))}};
    }
}

// The first source that applies wins: the shop's stock, then the item itself unless it is shown as
// a reward, then a bare amount above 0. If none applies, count stays empty and the labels are
// hidden, which also clears what an earlier subject left.
void ShowCount(const engine::Object& head, const TooltipSubject& subject, const Item& item) {
    Count count;
    if (subject.stock) {
        count = CountIn(*subject.stock, item);
    } else if (subject.userItem && !subject.reward) {
        // The bag lists goods as items that carry their amount.
        const bool isWorn = item.slot < ToInt(EnumData::ItemSlotType::CONSUMABLE);
        // The item's own count is used only for things that aren't worn and aren't the player's
        // own object. Otherwise the player's total for this item id is shown.
        count = {{"{0} : ", "보유"},
                 Util::Commify(!isWorn && !IsMine(*subject.userItem) ? subject.userItem->count
                                                                     : Mine().items->GetItemCount(item.id))};
    } else if (subject.amount > 0) {  // another player's item
        count = {{"{0} : ", "보유"}, Util::Commify(subject.amount)};
    }
    for (const auto& [label, text] :
         {std::pair("ItemNumTitle", &count.title), {"ItemNum", &count.count}, {"MyItemNum", &count.owned}}) {
        Util::SetObjectVisible(head.Find(label), !text->IsEmpty());
        Util::SetUILabel(head.Find(label), *text);
    }
}

// ---- Treasures

void SendTreasureLockRequest(const engine::Object& head, std::uint64_t itemSrl, bool lock) {
    // The captured lock tells which message fits the request that was sent. A dropped reply shows
    // none.
    HttpRequest::Send("/item/lock", {{"itemSrl", itemSrl}, {"locked", lock ? 1 : 0}},
                      {&head, [lock](const Reply& reply) {
                           if (reply.wasDropped()) return;
                           PanelPopupCenterText::Show(reply.failed()
                                                          ? "오류가 발생하였습니다. 다시 시도해 주세요."
                                                      : lock ? "선택한 보물이 잠금 설정되었습니다."
                                                             : "선택한 보물의 잠금 설정이 해제되었습니다.",
                                                      3);
                       }});
}

// Locking is sent at once, unlocking only after a yes.
void ToggleTreasureLock(const engine::Object& head, const UserItem& treasure) {
    if (!treasure.locked) return SendTreasureLockRequest(head, treasure.srl, true);
    auto* const question = PanelPopup2Buttons::CreateInstance();
    if (!question) return;
    question->SetTitle("보물 잠금 해제");
    question->SetLabel1("선택한 보물의 잠금을 해제하시겠습니까?");
    question->SetYes({});
    // The serial is copied, because the answer comes after this function has returned and the
    // reference to the treasure may be gone.
    question->OnYes.Add({&head, [&head, srl = treasure.srl] { SendTreasureLockRequest(head, srl, false); }});
    question->ShowPanel();
}

void ShowTreasureMarks(const engine::Object& head, const TooltipSubject& subject, const Item& item) {
    // Stays null for other items and for treasures shown without a concrete piece, which hides the
    // lock and the enhancement but leaves the board.
    const std::shared_ptr<UserItem> treasure = item.tresureType > 0 ? subject.userItem : nullptr;
    const UserArenaTreasures& arenaTreasures = *Mine().userArenaTreasures;
    // Arena treasures have serials of their own, so the item's serial is translated first. Outside
    // the arena this stays null.
    std::shared_ptr<UserArenaTreasure> inArena;
    if (treasure && TheBattle().isArenaMode())
        inArena = arenaTreasures[arenaTreasures.ItemSrl2Srl(treasure->srl)];

    engine::Object* const board = head.Find("BtnBoard");
    Util::SetObjectVisible(board, item.tresureType > 0);
    // The click is replaced and not added, so a head that is filled again keeps one handler.
    Util::ReplaceButtonClick(board, [id = item.id] { PanelBoard::Show(EnumData::BoardType::Treasure, id); });

    engine::Object* const lock = head.Find("BtnTreasureLock");
    const bool canLock = treasure && IsMine(*treasure) && !LoadedSceneCheckUtil::isBattleMap();
    Util::SetObjectVisible(lock, canLock);
    if (lock && canLock) {
        Util::SetObjectVisible(lock->Find("Lock"), treasure->locked);
        // Captures the shared pointer, so the click reads the lock state of that moment and the
        // item stays alive until then.
        Util::ReplaceButtonClick(lock, {&head, [&head, treasure] { ToggleTreasureLock(head, *treasure); }});
    }

    if (engine::Object* const passives = head.Find("TreasureReinforce")) {
        passives->SetActive(treasure && !inArena && UserOptions::instance().treasureEnhanceEnabled);
        const auto icons = passives->GetAllInChildren<EnhancePassiveUI>();
        for (std::size_t i = 0; i < icons.size(); ++i) {
            if (i < 2) {
                icons[i]->UpdateUI(treasure.get(), static_cast<int>(i));
            } else {
                icons[i]->UpdateGrowPassiveUI(*treasure);
            }
            icons[i]->SetClickHandler([treasure] {
                Util::ShowTooltip(PrefabsLib::treasureReinforcePassiveTooltip(),
                                  {.type = Type::Item, .id = treasure->id, .userItem = treasure});
            });
        }
    }

    // Marks an arena treasure that isn't unlocked: Type1 while no unit owns it, Type2 once one
    // does. Outside the arena inArena is null and the mark is hidden.
    if (engine::Object* const binding = head.Find("TreasureType")) {
        binding->SetActive(inArena && inArena->lockState != EnumData::ArenaLockState::Unlock);
        Util::SetObjectVisible(binding->Find("Type1"), inArena && inArena->ownerUnit == 0);
        Util::SetObjectVisible(binding->Find("Type2"), inArena && inArena->ownerUnit != 0);
    }
}

}  // namespace

bool TooltipParts::ItemHead(engine::Object& part, const TooltipSubject& subject) {
    const Item* const item = RowOf(subject);
    if (!item) return false;
    const UserItem* const owned = subject.userItem.get();
    // An empty stock stands in for a missing one, so name and kind below can be tested without
    // asking for it again.
    const TooltipStock stock = subject.stock.value_or(TooltipStock{});

    const int enhanceLevel = owned ? owned->EnhanceLevel() : 0;
    // An enhancement level goes before a name from the shop: level 3 gives "+3" and the item's
    // name, and the shop's name counts only without such a level.
    Util::SetUILabel(part.Find("Name"), enhanceLevel > 0 ? LocalizedText{"+{0} {1}", enhanceLevel, item->name}
                                        : stock.name.IsEmpty() ? LocalizedText(item->name)
                                                               : stock.name);
    Util::SetUILabel(part.Find("ItemType"),
                     stock.kind.IsEmpty()
                         ? LocalizedText(Util::GetItemTypeDesc(EnumData::ItemType{item->itemType}))
                         : stock.kind);
    ShowCount(part, subject, *item);

    const bool needsLevel = Util::IsEquip(item) && item->unitLv > 0;
    // Without a hero nothing is too low. With a required level of 30, a hero at 29 gets the
    // lacking colour and one at 30 doesn't.
    const bool isTooLow = subject.userUnit && subject.userUnit->level() < item->unitLv;
    Util::SetObjectVisible(part.Find("ItemLVLimit"), needsLevel);
    Util::SetUILabel(part.Find("ItemLVLimit"), isTooLow ? Util::lacking : Util::payable,
                     {"착용 LV.{0}", item->unitLv});

    if (auto* const icon = part.GetInChildren<ItemUI>(true)) {
        if (owned) {
            icon->SetUserItemWithUnit(subject.userItem, subject.userUnit);
        } else {
            icon->SetItem(item->id);
        }
    }
    ShowTreasureMarks(part, subject, *item);
    return true;
}

// ---- Goods

// The amount of a reward, or its range while the amount isn't drawn yet.
static std::string AmountOf(const RewardInfo& reward) {
    // A count of 1 or more is final, and max 0 means that there is no range. Count 0 with min 10
    // and max 50 gives "10~50", with 50 and 50 just "50".
    if (reward.count >= 1 || reward.max == 0) return Util::Commify(reward.count);
    return reward.min >= reward.max ? Util::Commify(reward.min)
                                    : Util::Commify(reward.min) + '~' + Util::Commify(reward.max);
}

LocalizedText TooltipParts::NameGoods(const TooltipSubject& subject) {
    // The reward goes before the plain amount, as it does for the icon in GoodsHead.
    const std::string amount = subject.reward ? AmountOf(*subject.reward) : Util::Commify(subject.amount);
    return {"{0} {1}", Util::GetGoodsTypeName(GoodsType{subject.id}), amount};
}

bool TooltipParts::GoodsHead(engine::Object& part, const TooltipSubject& subject) {
    Util::SetUILabel(part.Find("Name"), NameGoods(subject));
    if (auto* const icon = part.GetInChildren<GoodUI>(true)) {
        if (subject.reward) {
            icon->SetReward(*subject.reward);
        } else {
            icon->SetGoods(GoodsType{subject.id}, subject.amount);
        }
    }
    return true;
}

// ---- Stats

namespace {

// A stat of items, of runes or of both.
struct StatRow {
    // Also the name of the row's object under "List" in ItemStat.
    const char* name;
    int TroopStat::*ofItem;
    std::optional<RuneMainStat> ofRune;
};
constexpr StatRow statRows[] = {
    {"atk", &TroopStat::atk, RuneMainStat::ATK}, {"int", &TroopStat::inte, RuneMainStat::INT},
    {"def", &TroopStat::def, RuneMainStat::DEF}, {"agi", &TroopStat::agi, RuneMainStat::AGI},
    {"mor", &TroopStat::mor, RuneMainStat::MOR}, {"move", &TroopStat::move, std::nullopt},
    {"HP", nullptr, RuneMainStat::HP},           {"MP", nullptr, RuneMainStat::MP},
};

std::string PlainText(int value) { return value == 0 ? "-" : std::to_string(value); }
// 120 with a bonus of 15 gives "120([19FF18]+15[-])". A value of 0 stays "-" even with a bonus.
std::string TextWithBonus(int value, int bonus) {
    return value == 0 || bonus == 0 ? PlainText(value) : Format("{0}([19FF18]+{1}[-])", value, bonus);
}
// The new value comes first, then the difference without a sign: 100 before and 120 now gives
// "120" with ▲20, while 90 now gives "90" with ▼10.
std::string ComparedText(int before, int value) {
    if (before == value) return PlainText(value);
    return before < value ? Format("{0} [FF2626](▲{1})", value, value - before)
                          : Format("{0} [45D1FF](▼{1})", value, before - value);
}

// Fair rules weaken treasures only while a hero wears them.
bool CountsAsWorn(const TooltipSubject& subject) {
    // Needs userItem to be set; ItemStatText returns early without it.
    return subject.userUnit && TooltipParts::Wears(*subject.userUnit, *subject.userItem);
}

// Whether the item is compared with another one that has any stats.
bool IsCompared(const TooltipSubject& subject) {
    // A missing stat counts as zeros, so true also means that comparedStat holds a value, which
    // ItemStatText relies on. The move stat isn't looked at.
    const TroopStat other = subject.comparedStat.value_or(TroopStat());
    return other.atk != 0 || other.def != 0 || other.inte != 0 || other.agi != 0 || other.mor != 0;
}

// Without an owned item the row's plain values are shown. A worn one gives stat(), where the rules
// in force count, and others give dbStat(). A comparison takes the place of the bonus.
std::string ItemStatText(const TooltipSubject& subject, const Item& item, int TroopStat::*stat) {
    const UserItem* const owned = subject.userItem.get();
    if (!owned) return PlainText(TroopStat(item.atk, item.def, item.inte, item.agi, item.mor, 0).*stat);
    const bool isWorn = CountsAsWorn(subject);
    const int value = (isWorn ? owned->stat() : owned->dbStat()).*stat;
    if (IsCompared(subject)) return ComparedText((*subject.comparedStat).*stat, value);
    return TextWithBonus(value, (isWorn ? owned->EnhanceStat() : owned->dbEnhanceStat()).*stat);
}

const Rune* RuneOf(const TooltipSubject& subject) {
    return subject.type == Type::Rune ? Rows<Rune>()[subject.id] : nullptr;
}

}  // namespace

bool TooltipParts::ItemStat(engine::Object& part, const TooltipSubject& subject) {
    const Item* const item = RowOf(subject);
    const Rune* const rune = RuneOf(subject);
    engine::Object* const rows = part.Find("List");
    if (!rows || !(rune || Util::IsEquip(item))) return false;
    const RuneStat compared = subject.comparedRune ? subject.comparedRune->stat() : RuneStat();
    for (const StatRow& stat : statRows) {
        engine::Object* const row = rows->Find(stat.name);
        if (!row) continue;
        // A row that doesn't apply is hidden and left, which keeps a null ofItem or an empty
        // ofRune from being used below.
        row->SetActive(rune ? stat.ofRune.has_value() : stat.ofItem != nullptr);
        if (!row->IsActiveSelf()) continue;
        Util::SetUILabel(row->Find("Value"),
                         !rune           ? ItemStatText(subject, *item, stat.ofItem)
                         : compared == 0 ? PlainText(rune->stat()[*stat.ofRune])
                                         : ComparedText(compared[*stat.ofRune], rune->stat()[*stat.ofRune]));
    }
    if (auto* const grid = rows->Get<engine::Grid>()) grid->Reposition();
    return true;
}

bool TooltipParts::ItemWearJobType(engine::Object& part, const TooltipSubject& subject) {
    const Item* const item = RowOf(subject);
    if (!Util::IsEquip(item)) return false;
    Util::SetUILabel(part.Find("JobTypeText"),
                     Util::GetItemJobTypes(item->id, subject.userUnit ? subject.userUnit->jobType() : 0));
    return true;
}

// ---- Effects

namespace {

struct SpecialAction {
    int passiveId, value;
};

// The passive that was crafted into a hero's own treasure; none while its socket is empty.
const PassiveList* CraftedPassive(const TooltipSubject& subject) {
    if (!subject.userItem) return nullptr;
    // A hero's treasure is looked up among the sockets of the hero's owner, who can be another
    // player; without a hero the player counts as owner.
    const UserData* const owner =
        subject.userUnit ? UserDataSet::instance().GetUserData(subject.userUnit->uid) : &Mine();
    if (!owner) return nullptr;
    // Goes from the item's serial to its socket, from there to the crafted passive and on to its
    // entry in PassiveList; a gap at one step gives null.
    const auto& socket = owner->treasureSockets->GetSocketByItemSrl(subject.userItem->srl);
    const CraftTreasurePassive* const crafted =
        socket ? Rows<CraftTreasurePassive>()[socket->passiveId] : nullptr;
    return crafted ? Rows<PassiveList>()[crafted->passiveListId] : nullptr;
}

void ShowSocket(engine::Object& lines, const TooltipSubject& subject) {
    if (const PassiveList* const crafted = CraftedPassive(subject)) {
        TooltipParts::ShowPassive(lines, crafted->passive, crafted->val,
                                  Util::GetPassiveDesc({.passiveId = crafted->passive, .val = crafted->val}));
        return;
    }
    // Name and slot are set after ShowPassive, so that those for an empty socket replace what it
    // put there.
    TooltipParts::ShowPassive(lines, 0, 0, "제작 후, 특수효과를 부여할 수 있습니다.");
    Util::SetUILabel(lines.Find("SPName"), "빈 특수효과");
    const auto atlas = SpritesLib::GetPassiveAtlas("Passive2");
    if (const engine::SpriteFrame* const hidden = atlas ? atlas->Find("spAction_Hide") : nullptr)
        Util::SetUISprite(lines.Find("Slot"), *hidden);
}

}  // namespace

// Whether the player's hero wears the item that was made for that hero.
static bool IsWornByItsHero(const Item& item) {
    // Finds the hero's serial by unit id and then the hero; if the player lacks that hero, the
    // result is false.
    const UserUnits& mine = *Mine().units;
    const auto& hero = mine[mine.GetSrlFromID(item.unitId)];
    return hero && hero->IsEquippedItemId(item.id);
}

// Shows the first special action on the part itself, the others on rows of their own below it.
bool TooltipParts::ItemSP(engine::Object& part, const TooltipSubject& subject) {
    const engine::Object* const rowTemplate = PrefabsLib::itemMultiSpActionListItem();
    engine::Object& body = *part.parent();
    // Removes the rows of an earlier filling ahead of the early return below, so an item without
    // actions leaves none behind. Runs backwards, as each removal shifts the children after it.
    // Rows are known by the template's name.
    for (int i = body.childCount(); i-- > 0;)
        if (rowTemplate && body.Child(i)->name() == rowTemplate->name()) body.Child(i)->DestroyNow();

    const Item* const item = RowOf(subject);
    std::vector<SpecialAction> actions;
    for (std::size_t i = 0; item && i < static_cast<std::size_t>(item->passive.size()); ++i)
        if (item->passive[i] > 0) actions.push_back({item->passive[i], item->passiveVal[i]});
    // A missing item row leaves actions empty too, so item is not null after this.
    if (actions.empty()) return false;

    const Unit* const onlyFor = item->unitId >= 1 ? Rows<Unit>()[item->unitId] : nullptr;
    // Dims an item made for one hero when another hero is shown with it, or when no hero is shown
    // and the player's own hero doesn't wear it.
    const bool isDim =
        onlyFor && !(subject.userUnit ? subject.userUnit->id == item->unitId : IsWornByItsHero(*item));
    Util::SetUILabel(part.Find("Title"), onlyFor ? LocalizedText{"특수효과 (장수전용 : {0})", onlyFor->name}
                                                 : LocalizedText("특수효과"));
    // Each new row goes one place further. With the part at index 3, two more rows get 4 and 5 and
    // stand directly below it in order; a row that couldn't be made uses up no place.
    int place = part.siblingIndex();
    const auto show = [&](engine::Object& lines, auto&& fill) {
        fill(lines);
        if (auto* const all = lines.Get<engine::Widget>()) all->SetAlpha(isDim ? 0.5f : 1);
    };
    const auto addRow = [&](auto&& fill) {
        engine::Object* const row = Util::InstantiateOn(rowTemplate, &body);
        if (!row) return;
        row->SetSiblingIndex(++place);
        show(*row, fill);
    };
    for (const SpecialAction& action : actions) {
        const auto fill = [&](engine::Object& lines) {
            ShowPassive(lines, action.passiveId, action.value,
                        Util::GetPassiveDesc({.passiveId = action.passiveId, .val = action.value}));
        };
        &action == &actions.front() ? show(part, fill) : addRow(fill);
    }
    if (item->tresureType == ToInt(EnumData::TreasureType::HERO_OWNED))
        addRow([&](engine::Object& lines) { ShowSocket(lines, subject); });
    return true;
}

// A text without an effect's name above it moves up beside the icon.
static void PlaceDescription(const engine::Object& lines, bool hasName) {
    // The height is set in both cases, so a part that is filled again loses its former place.
    if (engine::Object* const text = lines.Find("Desc"))
        text->SetLocalPosition({text->localPosition().x, hasName ? -62.0f : -45.0f, 0});
}

// Shows the enhancement of a treasure: two passives that were drawn, and the one that grows.
bool TooltipParts::TreasureReinforcePassive(engine::Object& part, const TooltipSubject& subject) {
    const UserItem* const treasure = subject.userItem.get();
    if (!treasure) return false;
    // The drawn passives have slots 0 and 1 but lie on the children "1" and "2"; the growing one
    // is on "3".
    for (const int slot : {0, 1}) {
        const engine::Object* const lines = part.Find(std::to_string(slot + 1));
        if (!lines) continue;
        if (auto* const icon = lines->GetInChildren<EnhancePassiveUI>(true)) icon->UpdateUI(treasure, slot);
        const int level = Util::GetTreasurePassiveUnlockLevel(slot),
                  passive = treasure->GetEnhancePassiveId(slot);
        LocalizedText name, kind, desc;
        // The order of the tests matters: a locked slot asks for its level, then a passive that
        // differs from the stored one is reported as not in force in this battle mode, and only
        // then does an id below 1 mean an open slot with nothing drawn. In these three cases name
        // stays empty.
        if (!treasure->CheckEnhancePassiveUnlocked(slot)) {
            desc = {"LV {0} 강화 필요", level};
        } else if (passive != treasure->GetDBEnhancePassiveId(slot)) {
            desc = {"현재 {0} 규칙에서 적용되지 않습니다.",
                    Util::GetBattleModeName(TheBattle().battleMode())};
        } else if (passive < 1) {
            desc = "활성화";
        } else {
            name = Util::GetTreasureEnhancePassiveName(passive);
            kind = Util::GetTreasureEnhancePassiveType(passive);
            desc = Util::GetTreasureEnhancePassiveDesc(passive);
        }
        // Has to come before name is moved into its label.
        PlaceDescription(*lines, !name.IsEmpty());
        Util::SetUILabel(lines->Find("Title"), {"LV {0} {1}", level, "강화 효과"});
        Util::SetUILabel(lines->Find("SPName"), std::move(name));
        Util::SetUILabel(lines->Find("SPType"), std::move(kind));
        Util::SetUILabel(lines->Find("Desc"), std::move(desc));
    }
    if (const engine::Object* const lines = part.Find("3")) {
        if (auto* const icon = lines->GetInChildren<EnhancePassiveUI>(true))
            icon->UpdateGrowPassiveUI(*treasure);
        // An entry of 0 or less means no growing passive, which leaves name and kind empty and
        // raises the text.
        const int entry = treasure->GetGrowPassiveListId();
        PlaceDescription(*lines, entry > 0);
        Util::SetUILabel(lines->Find("Title"), "강화 성장 효과");
        Util::SetUILabel(lines->Find("SPName"), entry > 0 ? Util::GetPassiveNameByList(entry) : "");
        Util::SetUILabel(lines->Find("SPType"), entry > 0 ? Util::GetPassiveType(entry) : "");
        Util::SetUILabel(lines->Find("Desc"), entry > 0 ? Util::GetPassiveDescByList(entry)
                                                        : LocalizedText("강화 성장 효과 없음"));
    }
    return true;
}

// ---- Wearers

bool TooltipParts::Wears(const UserUnit& hero, const UserItem& item) {
    using enum UserUnit::EquipSlot;
    // Other items compare by item id, so a second copy of the same item counts as worn too.
    // Treasures compare by serial, which tells apart two pieces with one id.
    if (!item.isTreasure()) return hero.IsEquippedItemId(item.id);
    return std::ranges::any_of(std::array{WeaponTreasure, ArmorTreasure, KitTreasure},
                               [&](auto slot) { return hero.EquippedTreasureSrl(slot) == item.srl; });
}

namespace {

using Heroes = UserUnits::List;

Heroes WearersOnBattleFields(const UserItem& item) {
    const MyUserData& mine = Mine();
    Heroes wearers;
    // Two heroes can be listed: the one who holds the item in a defence group, and the one who
    // wears it now, if arranged for defence. If both are the same hero, the id test below keeps
    // the face from showing twice.
    if (const auto* const defender = mine.battleFieldDefenseGroups->GetDefenseUnitEquippedItem(item.srl))
        if (const auto& hero = mine.units->GetUserUnitFromID(defender->unitId)) wearers.push_back(hero);
    if (const UserUnit* const wearer = mine.units->WearerOf(item.srl);
        wearer && BattleFieldDefenceController::IsArranged(wearer->id) &&
        (wearers.empty() || wearers.front()->id != wearer->id))
        wearers.push_back((*mine.units)[wearer->srl]);
    return wearers;
}

Heroes WearersOf(const TooltipSubject& subject) {
    const UserItem* const item = subject.userItem.get();
    if (item && TheBattle().isBattleFieldDefenseMode()) return WearersOnBattleFields(*item);
    Heroes heroes =
        TheBattle().isArenaMode() ? ArenaOwnData::instance().GetUserUnits() : Mine().units->unitList();
    // Drops those who don't wear the subject from the local list. A subject without a concrete
    // item is matched by item id.
    std::erase_if(heroes, [&](const auto& hero) {
        if (subject.type != Type::Rune)
            return !(item ? TooltipParts::Wears(*hero, *item) : hero->IsEquippedItemId(subject.id));
        const UserRuneSlot* const page = hero->runeSlot();
        // A rune matches by its id and its passive together. The concrete rune goes before the
        // passive row, and without either passive is 0 and nobody matches.
        const int passive = subject.runeItem      ? subject.runeItem->passiveId
                            : subject.runePassive ? subject.runePassive->id
                                                  : 0;
        return !page || passive == 0 || !page->IsEquipped(subject.id, passive);
    });
    return heroes;
}

}  // namespace

bool TooltipParts::ItemEquipUnit(engine::Object& part, const TooltipSubject& subject) {
    engine::Object* const faces = part.Find("Grid");
    if (!faces) return false;
    // Clears the faces of an earlier filling, so that they don't add up with the new ones.
    Extensions::DeleteChild(*faces);
    const auto addFace = [&] {
        engine::Object* const face =
            Util::InstantiateOn(PrefabsLib::tooltipUnitFaceGridItem(), faces, {.preserveLocalScale = true});
        return face ? face->GetInChildren<UnitUI>(true) : nullptr;
    };
    // Apart from an arena passive, only runes and treasures list their wearers; for other items no
    // face is added.
    const Item* const item = RowOf(subject);
    if (subject.type == Type::ArenaPassive && subject.arenaPassive) {
        const MyUserData& mine = Mine();
        const auto& owner =
            (*mine.userArenaUnits)[mine.userArenaUnits->GetEquippedUnitPassive(subject.arenaPassive->srl)];
        if (owner) {
            const auto& hero = mine.units->GetUserUnitFromID(owner->unitId);
            // The skin is taken from the player's hero with the same unit id, or is 0 if there is
            // no such hero.
            if (auto* const face = addFace()) face->SetUnit(owner->unitId, hero ? hero->skinItemId : 0);
        }
    } else if (subject.type == Type::Rune || (item && item->tresureType != 0)) {
        for (const auto& hero : WearersOf(subject))
            if (auto* const face = addFace()) face->SetUserUnit(hero.get());
    }
    if (auto* const grid = faces->Get<engine::Grid>()) grid->Reposition();
    return faces->childCount() > 0;
}
