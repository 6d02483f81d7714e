// A place in a ranking, with the player who has it.
#pragma once

#include "engine/objects/object.h"

class UserRankingUI : public engine::Component {
public:
    void InitUI() const;  // shows an empty place
    void UpdateUI(int rank, const std::string& name, std::uint64_t score, int faceUnitId,
                  int skinItemId) const;
    void SetActive(bool isActive) const { object().SetActive(isActive); }
    void SetHighLight(bool isLit) const;
};
