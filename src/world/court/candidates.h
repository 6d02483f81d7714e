// Heroes who can take an office: a list that is sorted by what they bring, by name or by level, and what one
// of them brings in detail.
#pragma once

#include <memory>

#include "core/enums/screens.h"
#include "ui/ui_reuse_grid.h"

class UserTown;
class UserUnit;

enum class Office { lord, mayor };

struct Candidate {
    std::shared_ptr<UserUnit> hero;
    int worth = 0;  // to the nation, or to the town
    Office office = Office::lord;
};

class CandidateList : public engine::Component {
public:
    using SortFilter = EnumData::ChangeMayorSortFilter;
    static void Describe(engine::ComponentClass& type);

    // The town matters for its mayor.
    void Show(std::vector<std::shared_ptr<UserUnit>> heroes, Office office, int townId);
    const std::shared_ptr<UserUnit>& selected() const { return m_selected; }  // none of none
    void Select(std::shared_ptr<UserUnit> hero);
    engine::Callback<void()> OnSelected;

private:
    template <SortFilter filter>
    void SortBy() {
        // A second tap turns the list round, but for the effect: nobody looks for the least.
        m_isReversed = filter == m_filter && filter != SortFilter::MAYOR_EFFECT && !m_isReversed;
        m_filter = filter;
        Refill();
    }
    void Refill();

    engine::Ref<UIReuseGrid> m_grid;
    std::vector<Candidate> m_candidates;
    std::shared_ptr<UserUnit> m_selected;
    SortFilter m_filter = SortFilter::MAYOR_EFFECT;
    bool m_isReversed = false;
};

class CandidateRow : public UIReuseScrollViewCell<Candidate> {
public:
    static void Describe(engine::ComponentClass& type);
    void UpdateData(const Candidate& candidate) override;

private:
    void Select();
    std::shared_ptr<UserUnit> m_hero;
};

// The face of a hero with both effects. Nobody leaves the block as it is.
void ShowOfficeHolder(const engine::Object* block, const std::shared_ptr<UserUnit>& hero,
                      const std::shared_ptr<UserTown>& town);
