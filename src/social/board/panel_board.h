// The board of a hero or a treasure: what players say about it, and how they equip the hero.
#pragma once

#include <set>

#include "core/enums/platform.h"
#include "core/enums/shops.h"
#include "engine/objects/routine.h"
#include "social/board/board_data.h"
#include "ui/ui_reuse_grid.h"
#include "ui/zorvik_ui_modal_popup.h"

class PanelBoard : public ZorvikUIModalPopup {
public:
    enum class BoardInfoType { Statistics, Board };
    enum class SortType { Recommend, Newest, MyPost };

    static void Describe(engine::ComponentClass& type);
    // Opens a hero's board with the statistics, a treasure's with the posts. The player is told when the
    // server has switched boards off.
    static void Show(EnumData::BoardType type, int dataId, int skinItemId = 0);
    static void Refresh();  // loads the open board anew, after the player has written a post

private:
    void Init(EnumData::BoardType type, int dataId, int skinItemId);
    void ShowHero(int skinItemId);
    void ShowTreasure();
    void UpdateBoardInfoUI();

    void Reload();  // loads the posts from the first page
    engine::Routine GetBoardList();
    void ShowRating() const;
    void OnBtnNext() { MoveZone(1); }
    void OnBtnPrevious() { MoveZone(-1); }
    void MoveZone(int step);
    void SelectRecommend() { Sort(SortType::Recommend); }
    void SelectLatest() { Sort(SortType::Newest); }
    void Sort(SortType type);
    void OnBtnRating();

    void ShowStatisticsView() { Select(BoardInfoType::Statistics); }
    void ShowBoardView() { Select(BoardInfoType::Board); }
    void Select(BoardInfoType type);
    engine::Routine GetStatistics();
    void ShowTileDefenses() const;

    EnumData::BoardType m_type = EnumData::BoardType::Unit;
    BoardInfoType m_boardInfoType = BoardInfoType::Board;
    SortType m_sortType = SortType::Recommend;
    EnumData::CountryCode m_serviceZone{};
    int m_dataId = 0, m_pageIdx = 1;
    BoardData m_boardData;
    std::vector<std::shared_ptr<PostData>> m_postDatas;
    std::set<std::uint64_t> m_known;  // serials of the posts that are listed
    engine::RoutineHandle m_loading;
    bool m_responsedBoard = false, m_responsedStatistics = false;
};

class BoardGridItem : public UIReuseScrollViewCell<std::shared_ptr<PostData>> {
public:
    static void Describe(engine::ComponentClass& type);
    void UpdateData(const std::shared_ptr<PostData>& post) override;

private:
    void OnBtnLike() { Vote(true); }
    void OnBtnDislike() { Vote(false); }
    void Vote(bool isHelpful);
    engine::Routine Send(std::shared_ptr<PostData> post, bool isHelpful);
    void OnBtnShowContent();

    std::shared_ptr<PostData> m_post;
};
