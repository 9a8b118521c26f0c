/*
 * Collects the guide pages of one topic and shows them one at a time. SetData finds the pages,
 * Renewal draws the selected one, and TurnPage moves the selection and draws again.
 */
#include "game/ui/result/UIGuideStageFailedPopup.h"

#include "game/ui/common/widgets/Fill.h"

void UIGuideStageFailedPopup::SetData(const std::string& panel)
{
	const GameClientTable& tables = *GameInfo::Instance().GameClientTable;
	const GuideRow* head =
		tables.FindGuide([&panel](const GuideRow& row) { return row.SubGroupPage == 1 && row.Prefab == panel; });
	// Without a first page for this panel `head` is null, no row matches and Renewal hides the
	// content.
	_pages = tables.FindAllGuide([head](const GuideRow& row) {
		return head && row.MainGroupID == head->MainGroupID && row.SubGroupID == head->SubGroupID;
	});
}

void UIGuideStageFailedPopup::Renewal()
{
	kDescRoot->SetActive(!_pages.empty());
	if (_pages.empty())
		return;
	const auto found = std::ranges::find(_pages, _selectPage, &GuideRow::SubGroupPage);
	// Falls back to the first entry if no page carries the selected number.
	const GuideRow& page = found != _pages.end() ? **found : *_pages.front();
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
	// Stays within 1 and the page count, and ignores clicks while an animation plays.
	if (const int page = _selectPage + step; page >= 1 && page <= std::ssize(_pages) && !IsPlayAnimtion())
	{
		_selectPage = page;
		RenewalFromStart();
	}
}

void UIGuideStageFailedPopup::OnFrame()
{
	// The arrow disappears once the text has been scrolled beyond 95 percent.
	kLongScrollArrowObj->SetActive(
		!_pages.empty() && kGuideLongDescScroll->CanMoveVertically() && kGuideLongDescScroll->DragAmount().y <= 0.95f);
}
