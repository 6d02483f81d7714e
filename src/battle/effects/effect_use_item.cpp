/*
 * Takes items out of their owner's stock and turns them into effects on a unit. EffectUseItem
 * chooses its child effects while it is built, from the type in the item's table row; its apply
 * then takes the item through EffectThrowItem. CheckAvailableItemTarget answers beforehand whether
 * a target would get something out of an item. EffectAutoUseItem compares a unit's points with
 * those at its construction, and adds an EffectUseItem when the item named by the unit's passive
 * is in stock, is not wasted and answers a loss.
 */
#include "battle/effects/effect_use_item.h"

#include "battle/effects/effect_condition_release.h"
#include "battle/effects/effect_integer.h"
#include "battle/effects/effect_sp_action.h"
#include "battle/field/battle_missions.h"
#include "battle/flow/battle_statistics.h"
#include "battle/rules/experience.h"
#include "battle/rules/game_mode.h"
#include "battle/units/unit_data.h"
#include "core/battle/scene_data_pipe.h"
#include "data/tables/items.h"
#include "player/goods/user_items.h"
#include "player/my_user_data.h"
#include "player/units/npc_data.h"

using EnumData::BattleMode;
using EnumData::Conditions;
using EnumData::ItemEffect;
using EnumData::ItemType;
using EnumData::spAction;
using EnumData::UnitResType;

static bool IsComputer(const UserData& owner) { return dynamic_cast<const NPCData*>(&owner) != nullptr; }
static bool IsPlayer(const UserData& owner) { return dynamic_cast<const MyUserData*>(&owner) != nullptr; }
// A computer owner counts as having whatever item is asked for, without a look at its stock. No
// owner means no item.
static bool HasItem(const UserData* owner, int itemId) {
    return owner && (IsComputer(*owner) || owner->items->HasConsumable(itemId));
}

// ---- Taking items

EffectThrowItem::EffectThrowItem(const UnitData& trigger, const UnitData& target, int itemId)
    : EffectBase(trigger, target), m_itemId(itemId) {
    // The result is dropped on purpose: the call makes an id without a table row throw here,
    // before the effect can be applied.
    item();
}
const Item& EffectThrowItem::item() const {
    if (const Item* const row = Rows<Item>()[m_itemId]) return *row;
    throw std::invalid_argument("ProcessItemEffect - 아이템이 테이블에 없습니다." + std::to_string(m_itemId));
}

void EffectThrowItem::_Apply() {
    const UserData* const owner = GetTriggerUserData();
    const bool isTaken = owner && !IsComputer(*owner) && !TheBattle().isGuildSiegeWarShamMode();
    // 0 stands for nothing taken, and it is set anew on each apply, so that revert gives back just
    // what the last apply took.
    m_removed = isTaken ? owner->items->ConsumeItem(m_itemId) : 0;  // practice uses nothing up
    // m_removed can differ from 0 only when there is an owner, so the pointer isn't null here.
    if (m_removed != 0 && IsPlayer(*owner)) Mine().battleResult.RegisterItem(m_removed);
}
void EffectThrowItem::_Revert() {
    const UserData* const owner = GetTriggerUserData();
    if (owner && m_removed != 0) owner->items->RevertConsumeItem(m_removed);
}

// ---- Using items

static constexpr struct {
    ItemEffect effect;
    // An entry may name one condition and leave the second place value-initialised. Cure and
    // CanBeCured therefore pass over NONE.
    std::array<Conditions, 2> conditions;
} cures[] = {{ItemEffect::CONFUSE_HEAL, {Conditions::CONFUSE_ID}},
             {ItemEffect::POISON_HEAL, {Conditions::POISON_ID, Conditions::DEADLY_POISON_ID}},
             {ItemEffect::NONEMOVE_HEAL, {Conditions::NOMOVE_ID}},
             {ItemEffect::NONEARTIFICE_HEAL, {Conditions::NOART_ID}},
             {ItemEffect::NONEATTACK_HEAL, {Conditions::NOATK_ID}},
             {ItemEffect::NONEITEM_HEAL, {Conditions::NOITEM_ID}}};

EffectUseItem::EffectUseItem(UnitData& trigger, UnitData& target, int itemId)
    : EffectThrowItem(trigger, target, itemId) {
    const UserData* const owner = GetTriggerUserData();
    // Without the item the effect stays without children. The return also keeps a null owner away
    // from the dereference at the end.
    if (!HasItem(owner, itemId)) return;
    switch (static_cast<ItemType>(item().itemType)) {
        case ItemType::CONSUME_HPMP_HEAL:
        case ItemType::CONSUME_HP_HEAL:
        case ItemType::CONSUME_MP_HEAL:
            Heal(trigger, target);
            break;
        case ItemType::CONSUME_CONDITION_HEAL:
            Cure(trigger, target);
            break;
        case ItemType::CONSUME_PASSIVE:
        case ItemType::CONSUME_SPACTION:
            GivePassives(trigger, target);
            break;
        case ItemType::CONSUME_UNIT_STATUP:
        case ItemType::CONSUME_CLASSUP:
            // These two types stop with an exception, while other types that have no case of their
            // own go through without a child effect.
            throw std::invalid_argument(EnumName(static_cast<ItemType>(item().itemType)));
        default:
            break;
    }
    if (IsPlayer(*owner)) BattleMissions::instance().UpdateNoConsumablesMission(&item());
}

void EffectUseItem::_Apply() {
    EffectThrowItem::_Apply();
    // Uses that took nothing from a stock, such as those of a computer owner, are not counted.
    if (m_removed != 0) BattleStatistics::TrackUseItemInBattle(m_itemId);
}

// An item must heal the points that its type is about, by an amount or by a percentage.
static void CheckHealing(ItemType type, ItemEffect effect) {
    using enum ItemEffect;
    const bool isBoth = type == ItemType::CONSUME_HPMP_HEAL, isHp = type == ItemType::CONSUME_HP_HEAL;
    const ItemEffect points = isBoth ? HPMP_HEAL : isHp ? HP_HEAL : MP_HEAL;
    // Whatever is neither of the first two types is taken for a magic points item, so this may
    // only be called for the three healing types. CONSUME_HP_HEAL, for one, allows HP_HEAL and
    // HP_HEAL_PCT.
    const ItemEffect part = isBoth ? HPMP_HEAL_PCT : isHp ? HP_HEAL_PCT : MP_HEAL_PCT;
    if (effect == points || effect == part) return;
    if (isBoth) throw std::invalid_argument(EnumName(effect));
    throw std::invalid_argument(EnumName(type) + "에 해당되지 않는 effectType 입니다. " + EnumName(effect));
}

void EffectUseItem::Heal(UnitData& trigger, UnitData& target) {
    const auto type = static_cast<ItemType>(item().itemType);
    // A row whose effect doesn't fit its type throws before a heal has been added.
    CheckHealing(type, static_cast<ItemEffect>(item().itemEffect));
    // items for both kinds of points only show heals above 0
    const bool isBoth = type == ItemType::CONSUME_HPMP_HEAL;
    // Each test leaves out the one type that doesn't heal these points, so an item for both passes
    // the two of them. If HP would get 0 and MP 20, such an item adds just the EffectMP, while an
    // item for HP alone adds its EffectHP even with 0.
    if (type != ItemType::CONSUME_MP_HEAL)
        if (const int hp = UnitCommonFunc::GetHealHpValueByItem(target, m_itemId); hp > 0 || !isBoth)
            AddEffect(std::make_shared<EffectHP>(nullptr, trigger, target, hp,
                                                 EffectHP::Kind{.damageType = EffectHP::DamageType::heal}));
    if (type != ItemType::CONSUME_HP_HEAL)
        if (const int mp = UnitCommonFunc::GetHealMpValueByItem(target, m_itemId); mp > 0 || !isBoth)
            AddEffect(std::make_shared<EffectMP>(trigger, target, mp));
}
void EffectUseItem::Cure(UnitData& trigger, UnitData& target) {
    const auto effect = static_cast<ItemEffect>(item().itemEffect);
    if (effect == ItemEffect::CONDITION_HEAL)
        AddEffect(std::make_shared<EffectReleaseAllConditions>(trigger, target, false, true,
                                                               EffectReleaseAllConditions::wholeStack));
    // CONDITION_HEAL has no entry in cures, so nothing is added to the release of all conditions
    // above. POISON_HEAL has two conditions and adds two releases.
    for (const auto& cure : cures)
        for (const Conditions condition : cure.conditions)
            if (cure.effect == effect && condition != Conditions::NONE)
                AddEffect(std::make_shared<EffectOneConditionRelease>(trigger, target, condition));
}
void EffectUseItem::GivePassives(UnitData& trigger, UnitData& target) {
    const Item& row = item();
    // A term that starts at 0 turns is the one that CanBeGivenPassives takes as lasting without
    // end; the other type gives 3 turns. The limit on uses stays at the default of -1.
    const int turns = row.itemType == ToInt(ItemType::CONSUME_SPACTION) ? 3 : 0;
    for (std::size_t i = 0; i < static_cast<std::size_t>(row.passive.size()); ++i)
        if (row.passive[i] > 0)
            AddEffect(std::make_shared<EffectGiveSpAction>(
                trigger, target,
                EffectGiveSpAction::Gift{static_cast<spAction>(row.passive[i]), row.passiveVal[i],
                                         SpActionBase::Origin::Item, turns}));
}

// ---- Targets of items

static bool IsMeantFor(const Item& item, const UnitData& unit, const UnitData& target) {
    using enum EnumData::TargetType;
    switch (static_cast<EnumData::TargetType>(item.targetType)) {
        case ENEMY:
            return unit.IsEnemySide(target.unitSide());
        case OWN:
        case NONE:
        case ME:
        case OWN_OTHERS:
            // The four target types above are not told apart here: the side alone decides.
            return !unit.IsEnemySide(target.unitSide());
        case ALL:
            return true;
        case RANDOM:
            throw std::invalid_argument("Not Implemented TargetType(Randome)");
        default:
            throw std::invalid_argument("Wrong TargetType");
    }
}

static bool CanBeCured(const Item& item, const UnitData& target) {
    const auto effect = static_cast<ItemEffect>(item.itemEffect);
    if (effect == ItemEffect::CONDITION_HEAL) return target.HasAnyDebuffCondition();
    for (const auto& cure : cures)
        if (cure.effect == effect)
            return std::ranges::any_of(cure.conditions, [&](Conditions condition) {
                return condition != Conditions::NONE && target.HasConditions(condition);
            });
    // An effect that has no entry in cures is not held back by the target's conditions.
    return true;
}

// Whether the target lacks the item's passives, or hasn't got them as strong and for as long.
static bool CanBeGivenPassives(const Item& item, const UnitData& target) {
    constexpr int attackRange = 2200005;
    using enum SpActionBase::Origin;
    if (item.passive.empty()) return false;
    for (const int id : item.passive)
        for (const auto& passive : target.userUnit().spActions()) {
            if (id <= 0 || passive->id() != id) continue;
            const SpActionBase::Origin origin = passive->origin();
            if (id == attackRange) {
                if (origin != Unit0 && origin != Unit1 && origin != Unit2 && origin != Job) return true;
                continue;
            }
            const int value = passive->spActionValue(), offered = item.passiveVal[0];
            // An item gives 3 turns, so a passive fresh from one still lasts and the same strength
            // is refused. Once it is down to 2 turns, it may be renewed.
            const bool lasts = passive->term.initTurnDuration == 0 || passive->term.remainedTurn > 2;
            // A stronger passive is refused whatever its term. With equal strength the term
            // matters, and only for CONSUME_SPACTION.
            if (value > offered ||
                (value == offered && item.itemType == ToInt(ItemType::CONSUME_SPACTION) && lasts))
                return false;
        }
    return true;
}

bool UnitCommonFunc::CheckAvailableItemTarget(const UnitData& unit, const UnitData& target, int itemId) {
    const Item* const item = Rows<Item>()[itemId];
    // An unknown item suits nobody, rather than throwing as EffectThrowItem does. IsMeantFor can
    // still throw for a target type that it doesn't handle.
    if (!item || !IsMeantFor(*item, unit, target)) return false;
    const auto lacks = [&](UnitResType type) {
        return target.userUnit().res()[type] < target.userUnit().maxRes()[type];
    };
    switch (static_cast<ItemType>(item->itemType)) {
        case ItemType::CONSUME_HPMP_HEAL:
            // One kind of points below its maximum is enough for an item that heals both.
            return lacks(UnitResType::HP) || lacks(UnitResType::MP);
        case ItemType::CONSUME_HP_HEAL:
            return lacks(UnitResType::HP);
        case ItemType::CONSUME_MP_HEAL:
            return lacks(UnitResType::MP);
        case ItemType::CONSUME_CONDITION_HEAL:
            return CanBeCured(*item, target);
        case ItemType::CONSUME_PASSIVE:
        case ItemType::CONSUME_SPACTION:
            return CanBeGivenPassives(*item, target);
        default:
            return true;
    }
}

// ---- Items that units use by themselves

EffectAutoUseItem::EffectAutoUseItem(const UnitData& trigger, const UnitData& target)
    : EffectBase(trigger, target) {
    // Before and result start out equal, so a healing item sees no loss yet.
    CacheHpMp();
    m_beforeHp = m_resultHp;
    m_beforeMp = m_resultMp;
}
// Has to be called again once the points have changed, because HasLost compares only these copies.
// With 100 HP before and 70 now it finds a loss.
void EffectAutoUseItem::CacheHpMp() {
    const UserUnit& hero = m_targetUnit->userUnit();
    m_resultHp = hero.res()[UnitResType::HP];
    m_resultMp = hero.res()[UnitResType::MP];
}

static bool CheckGameModeAndSide(const UnitData& target) {
    switch (TheBattle().battleMode()) {
        case BattleMode::AnnihilationWar:
        case BattleMode::BattleField:
        case BattleMode::Raid:
        case BattleMode::GuildSiegeWar:
        case BattleMode::GuildSiegeWarSham:
        case BattleMode::WorldBoss:
            return false;
        case BattleMode::Siege:
        case BattleMode::Sham:
            // In these two modes only units of the OWN side use items by themselves. The modes
            // above allow it to no unit, and those below to both sides.
            return target.unitSide() == Zorvik::UnitSide::OWN;
        default:
            return true;
    }
}
bool UnitCommonFunc::IsAvailableUserItem(const UnitData& unit) {
    // The mode must allow items, and one of the listed conditions is enough to keep the unit from
    // using them.
    return CurrentGameModeRule().isItemOn != 0 &&
           !unit.HasAnyConditions({Conditions::CONFUSE_ID, Conditions::NOITEM_ID,
                                   Conditions::BIRD_PUSH_READY_ID, Conditions::BIRD_PULL_READY_ID,
                                   Conditions::BIRD_FLY_READY_ID});
}

// An item is wasted when it would heal less than it could, or points that the unit hasn't got.
static bool CheckWasteOfUsage(const UnitData& unit, const Item& item) {
    const auto wastesHp = [&] {
        // With an effectValue of 50, a heal of 30 is a waste and a heal of 50 is not.
        return UnitCommonFunc::GetHealHpValueByItem(unit, item.id) < item.effectValue;
    };
    const auto wastesMp = [&] {
        return UnitCommonFunc::GetHealMpValueByItem(unit, item.id) < item.effectValue;
    };
    switch (static_cast<ItemType>(item.itemType)) {
        case ItemType::CONSUME_HPMP_HEAL:
            // Waste on one side is enough: an item that would heal its full HP but too little MP
            // is kept.
            return wastesHp() || wastesMp();
        case ItemType::CONSUME_HP_HEAL:
            return wastesHp();
        case ItemType::CONSUME_MP_HEAL:
            return wastesMp();
        case ItemType::CONSUME_CONDITION_HEAL:
            // Items against conditions are judged below the switch, by what the unit suffers from.
            break;
        default:
            return false;
    }
    const auto effect = static_cast<ItemEffect>(item.itemEffect);
    const auto hasWhat = [&](const auto& cure) {
        return std::ranges::any_of(cure.conditions, [&](Conditions id) { return unit.HasConditions(id); });
    };
    // The general cure is worth using for a condition in cures, and also for burns and blindness,
    // which have no entry there.
    if (effect == ItemEffect::CONDITION_HEAL)
        return !std::ranges::any_of(cures, hasWhat) &&
               !unit.HasAnyConditions({Conditions::BURNS_ID, Conditions::BLINDNESS_ID});
    const auto cure = std::ranges::find(cures, effect, [](const auto& each) { return each.effect; });
    // An effect without an entry in cures is not called a waste. For the others, one matching
    // condition on the unit makes the item worth using.
    return cure != std::end(cures) && !hasWhat(*cure);
}

bool EffectAutoUseItem::HasLost(const Item& item) const {
    const bool hp = m_resultHp < m_beforeHp, mp = m_resultMp < m_beforeMp;
    switch (static_cast<ItemType>(item.itemType)) {
        case ItemType::CONSUME_HPMP_HEAL:
            return hp || mp;
        case ItemType::CONSUME_HP_HEAL:
            return hp;
        case ItemType::CONSUME_MP_HEAL:
            return mp;
        case ItemType::CONSUME_CONDITION_HEAL:
            // Items against conditions don't depend on lost points; CheckWasteOfUsage has to find
            // something to cure.
            return true;
        default:
            // Other types, such as those that give passives, are thereby never used automatically.
            return false;
    }
}

void EffectAutoUseItem::_Apply() {
    UnitData &trigger = *m_triggerUnit, &target = *m_targetUnit;
    // The passive is looked for on the target, while the item comes from the stock of the
    // trigger's owner.
    const SpActionBase* const passive = target.Get(spAction::AUTOUSE_ITEM);
    if (!passive || target.isDead() || !CheckGameModeAndSide(target) ||
        !UnitCommonFunc::IsAvailableUserItem(target))
        return;
    const int itemId = passive->spActionValue();
    const Item* const item = Rows<Item>()[itemId];
    // A passive that names an item without a table row is an error in the data and throws, unlike
    // the ordinary reasons above for doing nothing.
    if (!item)
        throw std::invalid_argument(
            "Table Error - ItemId( " + std::to_string(itemId) +
            ")'s spAction(AUTOUSE_ITEM)'s spAction1Value should be the consumable item ID "
            "that will be used automatically.");
    // The new effect checks the stock again while it is built, and takes the item only when it is
    // applied itself.
    if (HasItem(GetTriggerUserData(), itemId) && !CheckWasteOfUsage(target, *item) && HasLost(*item))
        AddEffect(std::make_shared<EffectUseItem>(trigger, target, itemId));
}
