/*
 * Lists every time box by ascending order, the id deciding between equal orders.
 */
#include "data/tables/time_boxes.h"

std::vector<const TimeBox*> PermanentDataUtil::GetSortedTimeBoxList() {
    auto boxes = Rows<TimeBox>().Where([](const TimeBox&) { return true; });
    std::ranges::sort(boxes, {}, [](const TimeBox* box) { return std::pair(box->order, box->id); });
    return boxes;
}
