// The icon of a rune, whose frame tells which stat the rune raises.
#pragma once

#include <optional>

#include "player/goods/reward_info.h"
#include "player/goods/user_runes.h"
#include "ui/widgets/goods/icon.h"

class RuneUI : public Icon<RuneUI> {
public:
    static void Describe(engine::ComponentClass& type);
    using ItemPointer = std::shared_ptr<UserRuneItem>;
    using SlotPointer = std::shared_ptr<UserRuneSlot>;

    // ---- Contents. Each of these functions replaces what the icon has shown before.

    void SetUserRune(ItemPointer item);  // a rune of the inventory, whose changes the icon follows
    void SetUserRune(SlotPointer slot, int idxBaseOne);  // a place on a hero's page, whose changes it follows
    void SetRuneItemSlot(const RuneItemSlot& rune);      // a rune of another player
    void SetRune(const Rune* rune, bool showStar);
    void SetReward(const RewardInfo& reward, bool showStar);  // a reward that is no rune changes nothing

    const ItemPointer& userRuneItem() const { return m_content.item; }
    const SlotPointer& userRuneSlot() const { return m_content.slot; }
    const RuneItemSlot* runeItemSlot() const;
    const Rune* runePd() const;
    const RunePassive* runePassivePd() const { return m_content.passive; }  // the passive of a reward

    // ---- Looks. Call UpdateUI after a change.

    bool showDesc = true;       // shows the number of runes
    bool showAvailable = true;  // marks runes that can't be used in this battle
    bool showHave = false;      // marks runes that the player has
    bool wearing = false, isEquipped = false;
    bool useUnequippedDimming = false;   // darkens runes that aren't equipped
    bool isDim = false, isNone = false;  // darkens the icon; shows an empty place
    bool isHidden = false;               // shows an unknown rune
    bool useIconSelect = true;           // the frame shows the selection
    void UpdateUI();

    bool isSelected() const { return m_isSelected; }
    void SetIsSelected(bool isSelected);

    engine::Callback<void(RuneUI&)> OnClickNoCheckValidHandler;  // called after the other handlers
    void OnClick() override;
    void OnSelect(bool selected) override;
    void OnDisabled() override { ClearIsAdded(); }

private:
    struct Content {
        ItemPointer item = nullptr;
        SlotPointer slot = nullptr;
        int place = 0;  // the place on the hero's page
        std::optional<RuneItemSlot> others = {};
        const Rune* rune = nullptr;
        const RunePassive* passive = nullptr;
        bool showsStar = true;
    };
    void Show(Content content);
    void ShowFrame() const;
    void ClearIsAdded() const;

    Content m_content;
    bool m_isSelected = false;
};
