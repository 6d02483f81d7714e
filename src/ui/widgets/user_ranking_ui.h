// A place in a ranking, with whoever has it.
#pragma once

#include "engine/objects/object.h"

class UserRankingUI : public engine::Component {
public:
    void InitUI() const;  // nobody has it
    void UpdateUI(int rank, const std::string& name, std::uint64_t score, int faceUnitId,
                  int skinItemId) const;
    void SetActive(bool isActive) const { object().SetActive(isActive); }
    void SetHighLight(bool isLit) const;
};
