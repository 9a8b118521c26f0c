#include "game/ui/result/UIGuideStageFailedPopup.h"

#include "game/rules/UnLock.h"
#include "game/ui/common/widgets/Fill.h"

void UIGuideStageFailedPopup::SetData(const std::string& panel)
{
	const GameClientTable& tables = *GameInfo::Instance().GameClientTable;
	_selectPage = 1;
	const GuideRow* head =
		tables.FindGuide([&panel](const GuideRow& row) { return row.SubGroupPage == 1 && row.Prefab == panel; });
	_pages = tables.FindAllGuide([head](const GuideRow& row) {
		return head && row.MainGroupID == head->MainGroupID && row.SubGroupID == head->SubGroupID;
	});
}

void UIGuideStageFailedPopup::BeginWith(int page)
{
	std::ranges::stable_partition(_pages, [page](const GuideRow* row) { return row->SubGroupPage == page; });
}

void UIGuideStageFailedPopup::Renewal()
{
	const GameInfo& info = GameInfo::Instance();
	kTrainBtn->Owner().SetActive(!info.AutoBattleData.RunAutoBattle && !IsTutorial(info));
	kDescRoot->SetActive(!_pages.empty());
	if (_pages.empty())
		return;
	const GuideRow& page = *_pages[static_cast<size_t>(_selectPage) - 1];
	ShowTexture(kTexture, page.Icon.empty() ? "" : "Icon/Guide/" + page.Icon.Str() + ".png");
	kGuideTitleLabel->SetText(Text(page.SubGroupName));
	kGuideLongDescLabel->SetText(Text(page.Desc));
	kPageLabel->SetText(Format("{0} / {1}", _selectPage, _pages.size()));
	kNextBtn->SetEnabled(_selectPage < std::ssize(_pages));
	kPrevBtn->SetEnabled(_selectPage > 1);
	if (IsFromStart())
		kGuideLongDescScroll->ResetPosition();
}

void UIGuideStageFailedPopup::TurnPage(int step)
{
	if (const int page = _selectPage + step; page >= 1 && page <= std::ssize(_pages) && !IsPlayAnimtion())
	{
		_selectPage = page;
		RenewalFromStart();
	}
}

void UIGuideStageFailedPopup::OnClick_TrainBtn()
{
	const GameInfo& info = GameInfo::Instance();
	if (const StageRow* lost = info.GameTable->FindStage(info.BattleOrder.SelectStageTableId))
		GoToTraining(*lost);
}

void UIGuideStageFailedPopup::OnFrame()
{
	kLongScrollArrowObj->SetActive(
		!_pages.empty() && kGuideLongDescScroll->CanMoveVertically() && kGuideLongDescScroll->DragAmount().y <= 0.95f);
}
