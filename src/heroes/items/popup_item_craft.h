// Crafts an item from materials. A tap on a material that can be crafted itself leads to its own recipe, and
// back.
#pragma once

#include "engine/objects/routine.h"
#include "ui/zorvik_ui_modal_popup.h"

struct Item;
struct Mix;

class PopupItemCraft : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    static void Show(const Item& item);  // the item needs a recipe that is in use

    void OnFocusOn() override { UpdateUi(); }

private:
    struct Material {
        const Item* item;
        int owned, need;
        bool canCraft;  // the missing pieces can be crafted
        int missing() const { return std::max(0, need - owned); }
    };

    const Item& selected() const { return *m_trail.back(); }
    std::vector<Material> GetMaterials() const;
    void SelectItem(const Item& item, int amount = 1);

    void UpdateUi();
    void UpdateMaterials(const std::vector<Material>& materials);
    void UpdateHistory();
    void ClickMaterial(const Item& item);
    void OnBack();

    void CraftItem();
    void CraftAll();
    void CraftImmediately();
    void Start(engine::Routine work);  // does nothing while other work is running
    engine::Routine CraftByHand();
    engine::Routine CraftAutomatically();
    engine::RoutineOf<bool> CraftWithMaterials(const Item* item, int amount);
    engine::Routine CraftAtOnce();
    engine::RoutineOf<bool> Craft(bool isAutomatic);
    engine::Routine Celebrate(int itemId, const char* reason, int cost);
    void GoUp();  // called after the selected item was made

    std::vector<const Item*> m_trail;  // the items from the popup's first one down to the selected one
    int m_amount = 1;
    bool m_isAutomatic = false;
    engine::RoutineHandle m_work;
};
