// Heroes who can take an office: a list sorted by effect, name or level, and the effects of the chosen hero.
#pragma once

#include <memory>

#include "core/enums/screens.h"
#include "ui/ui_reuse_grid.h"

class UserTown;
class UserUnit;

enum class Office { lord, mayor };

struct Candidate {
    std::shared_ptr<UserUnit> hero;
    int worth = 0;  // the hero's bonus as lord or as the town's mayor
    Office office = Office::lord;
};

class CandidateList : public engine::Component {
public:
    using SortFilter = EnumData::ChangeMayorSortFilter;
    static void Describe(engine::ComponentClass& type);

    // `townId` matters only for mayors. With `usefulFirst`, heroes with a bonus come first in any order.
    void Show(std::vector<std::shared_ptr<UserUnit>> heroes, Office office, int townId,
              bool usefulFirst = false);
    const std::shared_ptr<UserUnit>& selected() const { return m_selected; }  // null for an empty list
    void Select(std::shared_ptr<UserUnit> hero);
    engine::Callback<void()> OnSelected;

private:
    template <SortFilter filter>
    void SortBy() {
        // A second tap on a column reverses the order, except for effects: nobody looks for the smallest.
        m_isReversed = filter == m_filter && filter != SortFilter::MAYOR_EFFECT && !m_isReversed;
        m_filter = filter;
        Refill();
    }
    void Refill();

    engine::Ref<UIReuseGrid> m_grid;
    std::vector<Candidate> m_candidates;
    std::shared_ptr<UserUnit> m_selected;
    SortFilter m_filter = SortFilter::MAYOR_EFFECT;
    bool m_isReversed = false, m_usefulFirst = false;
};

class CandidateRow : public UIReuseScrollViewCell<Candidate> {
public:
    static void Describe(engine::ComponentClass& type);
    void UpdateData(const Candidate& candidate) override;

private:
    void Select();
    std::shared_ptr<UserUnit> m_hero;
};

// Shows the hero's face, and the effects as lord and as mayor. Without a hero the block stays as it is.
void ShowOfficeHolder(const engine::Object* block, const std::shared_ptr<UserUnit>& hero,
                      const std::shared_ptr<UserTown>& town);
