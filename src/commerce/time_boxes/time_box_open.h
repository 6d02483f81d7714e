// The cards of a time box, which the player turns, and of which they keep one.
#pragma once

#include "commerce/boxes/treasure_box_open.h"
#include "player/goods/user_time_boxes.h"

class TimeBoxOpen : public TreasureBoxOpen {
public:
    static void Describe(engine::ComponentClass& type);
    static bool Show(int slotIndex);  // false for a slot in which no open box stands

private:
    void OnAllOpen() override;
    void Select(int index);
    void OnDecide() { StartRoutine(DecideBox()); }
    engine::Routine DecideBox();

    UserTimeBoxes::Pointer m_box;
    int m_selected = -1;  // the index of the chosen card
};
