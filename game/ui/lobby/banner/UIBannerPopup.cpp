/*
 * Fills and drives two popups. For the carousel, SetData has to come before InitComponent, which
 * builds a page and a dot for each banner and gives the carousel a callback; from then on every
 * page change arrives there, updates `_selIndex` and redraws dot and arrows through Renewal. The
 * timer and the dots only ask the carousel to move. The notice of opened content is filled once by
 * SetData, and its button closes the popup before leading on.
 */
#include "game/ui/lobby/banner/UIBannerPopup.h"

#include "game/rules/TimeTexts.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/lobby/ContentNews.h"

void UIBannerLargeListSlot::UpdateUnit(const BannerRow& banner)
{
	// Only the pointer is kept for the later tap, so the row has to outlive the page.
	_bannerData = &banner;
	const bool hasWords = ShowBannerPicture(*kBannerTex, banner, eBannerResType::Lobby_L);
	const bool isRankUp = banner.Type == eBannerType::Store_RankUp;
	const std::string_view none;
	// The type decides how the texts are spread: Store_RankUp has three titles and Desc4 as
	// description, Store_StepUp two titles and no description, all others two titles and Desc3.
	const std::string_view titles[] = { banner.Desc1, banner.Desc2, isRankUp ? banner.Desc3.View() : none };
	const std::string_view description = isRankUp  ? banner.Desc4.View()
		: banner.Type == eBannerType::Store_StepUp ? none
												   : banner.Desc3.View();
	// Texts are blanked if the picture carries the words itself, or they would appear twice.
	for (size_t i = 0; i < std::min(kTitleList.size(), std::size(titles)); i++)
		SetLabel_IsNullOrEmpty(kTitleList[i], hasWords ? none : titles[i]);
	SetLabel_IsNullOrEmpty(kDescLabel, hasWords ? none : description);
	kRemainTimeLabel->SetText(GetRemainTime_TableID(GameInfo::Instance(), GetBannerCheckTime(banner)));
	kRemainTimeObj->SetActive(!kRemainTimeLabel->Text().empty());
}

void UIBannerLargeListSlot::OnClick_Banner()
{
	FManager::Instance().HideUI<UIBannerPopup>();
	FollowBanner(*_bannerData);
}

void UIBannerPopup::SetData(std::vector<const BannerRow*> banners, int focusId)
{
	_bannerDataList = std::move(banners);
	// An id that is not in the list, such as -1, starts at index 0.
	const auto focus = std::ranges::find(_bannerDataList, focusId, &BannerRow::ID);
	_selIndex = focus == _bannerDataList.end() ? 0 : static_cast<int>(focus - _bannerDataList.begin());
}

void UIBannerPopup::InitComponent()
{
	// Saved because the callback given to the carousel below overwrites `_selIndex`; it is put
	// back at the end.
	const int first = _selIndex;
	GrowRows(kIndicatorObjList, _bannerDataList.size(), [](FIndex& dot, size_t i) { dot.kIndex = static_cast<int>(i); });
	GrowRows(kBannerLargeSlotList, _bannerDataList.size(),
		[this](UIBannerLargeListSlot& page, size_t i) { page.UpdateUnit(*_bannerDataList[i]); });
	kIndicatorGrid->Reposition();
	kGrid->Reposition();
	kScrollView->ResetPosition();
	_timer = 0;
	Carousel().Init([this](int index) {
		// The inner max keeps the range valid for an empty list, where Count() - 1 would be -1.
		_selIndex = std::clamp(index, 0, std::max(Count() - 1, 0));
		Renewal();
	});
	Carousel().MoveIndex(first, true);
	_selIndex = first;
}

void UIBannerPopup::Renewal()
{
	kSelectIndicator->SetActive(Count() > 0);
	kSelectIndicator->SetPosition(kIndicatorObjList[static_cast<size_t>(_selIndex)]->Owner().Position());
	kPrevBtn->SetActive(_selIndex > 0);
	kNextBtn->SetActive(_selIndex < Count() - 1);
}

void UIBannerPopup::OnClick_Indicator(int index)
{
	// Gives the page now chosen its full time before the timer turns it.
	_timer = 0;
	Carousel().MoveIndex(index);
}

void UIBannerPopup::OnFixedStep()
{
	// A drag restarts the timer, or the page that it brings would leave on release.
	_timer = kScrollView->IsDragging() ? 0 : _timer + World::kFixedStep;
	// Wraps around: after index 3 of four comes (3 + 1) % 4 = 0. The check of Count() also keeps
	// the division from a zero.
	if (_timer > kNextBannerTime && Count() > 0)
		OnClick_Indicator((_selIndex + 1) % Count());
}

/// Shows the first, with what the guide says about it, and names the others.
void UIContentsOpenPopup::SetData(const std::vector<const ContentOpenCondRow*>& opened)
{
	_content = opened.front();
	const GuideRow* page =
		GameInfo::Instance().GameClientTable->FindGuide([this](const GuideRow& row) { return row.Prefab == _content->Prefab; });
	kContentNameLabel->SetKey(_content->Name);
	kDescLabel->SetKey(page ? page->Desc.View() : "");
	kBannerObj->SetActive(!page);
	ShowTexture(kGuideTex, page ? "Icon/Guide/" + page->Icon.Str() + ".png" : "");
	std::vector<std::string> others;
	// With a single entry the span is empty and the line about others stays blank.
	for (const ContentOpenCondRow* content : std::span(opened).subspan(1))
		others.push_back(Text(content->Name));
	kOthersLabel->SetText(others.empty() ? "" : Text("ContentsOpen_Others", Join(others, " · ")));
	const bool hasWay = CanShowWay(*_content);
	kLookBtn->SetActive(hasWay);
	// The layout has to run after the button was shown or hidden, so that the remaining one moves
	// into place.
	kLookBtn->FindAbove<Grid>()->Reposition();
	SetButtonText(*kLaterBtn, Text(hasWay ? "ContentsOpen_Later" : "Confirm"));
}

// Works on its own copies of the handle and the row pointer, so it does not need the popup once
// that has closed.
static Task LeadThere(TaskHandle closing, const ContentOpenCondRow* content)
{
	co_await closing;
	ShowWay(GameInfo::Instance(), *content);
}

void UIContentsOpenPopup::OnClick_Look() { Manager().StartTask(LeadThere(Manager().HideUI(*this), _content)); }
