// The icon of a rune, in a frame that tells which stat it raises.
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

    // ---- What it shows. Each of these takes the place of the one before.

    void SetUserRune(ItemPointer item);                  // of the inventory; follows it
    void SetUserRune(SlotPointer slot, int idxBaseOne);  // in a place of a hero's page; follows that
    void SetRuneItemSlot(const RuneItemSlot& rune);      // of somebody else's
    void SetRune(const Rune* rune, bool showStar);
    void SetReward(const RewardInfo& reward, bool showStar);  // one that is no rune changes nothing

    const ItemPointer& userRuneItem() const { return m_content.item; }
    const SlotPointer& userRuneSlot() const { return m_content.slot; }
    const RuneItemSlot* runeItemSlot() const;
    const Rune* runePd() const;
    const RunePassive* runePassivePd() const { return m_content.passive; }  // of a reward

    // ---- How it shows that. Call UpdateUI after a change.

    bool showDesc = true;       // how many there are
    bool showAvailable = true;  // that it can't be used in this battle
    bool showHave = false;      // that the player has such a rune
    bool wearing = false, isEquipped = false;
    bool useUnequippedDimming = false;   // dark unless it is equipped
    bool isDim = false, isNone = false;  // dark; an empty place
    bool isHidden = false;               // something unknown in its place
    bool useIconSelect = true;           // the frame tells that it is selected
    void UpdateUI();

    bool isSelected() const { return m_isSelected; }
    void SetIsSelected(bool isSelected);

    engine::Callback<void(RuneUI&)> OnClickNoCheckValidHandler;  // after the others
    void OnClick() override;
    void OnSelect(bool selected) override;
    void OnDisabled() override { ClearIsAdded(); }

private:
    struct Content {
        ItemPointer item = nullptr;
        SlotPointer slot = nullptr;
        int place = 0;  // on the page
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
