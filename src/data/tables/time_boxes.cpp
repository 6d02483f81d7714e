#include "data/tables/time_boxes.h"

#include "data/permanent_data.h"

std::vector<const TimeBox*> PermanentDataUtil::GetSortedTimeBoxList() {
    auto boxes = Tables().timeBoxes.Where([](const TimeBox&) { return true; });
    std::ranges::sort(boxes, {}, [](const TimeBox* box) { return std::pair(box->order, box->id); });
    return boxes;
}
