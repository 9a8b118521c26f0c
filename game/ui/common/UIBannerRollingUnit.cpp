/*
 * Shows banners in a carousel that moves on by itself, and follows a banner when it is tapped.
 * Init fills slots and dots and starts the carousel; from then on the timer or a tapped dot only
 * asks the carousel to move. The selected index changes when the carousel reports a new centre,
 * and Refresh then puts the mark on the matching dot.
 */
#include "game/ui/common/UIBannerRollingUnit.h"

#include "game/base/Application.h"
#include "game/rules/Pictures.h"
#include "game/screens/FManager.h"
#include "game/services/ResourceMgr.h"
#include "game/state/GameInfo.h"
#include "game/state/ServerTime.h"
#include "game/ui/common/Messages.h"

// One banner ---------------------------------------------------------------------------------------------------------

int GetBannerCheckTime(const BannerRow& banner)
{
	const StoreRow* product = GameInfo::Instance().GameTable->FindStore(banner.StoreID);
	return product ? product->CkTimeID : banner.CkTimeID;
}

bool ShowBannerPicture(Picture& picture, const BannerRow& banner, eBannerResType place)
{
	// The picture with words is tried first, then the one without. If neither loads, the result is
	// false, so the caller writes the words itself.
	for (const bool hasWords : { true, false })
	{
		const std::string path = GetBannerTexture(GameInfo::Instance(), banner, place, hasWords);
		picture.SetTexture(ResourceMgr::Instance().LoadAsset<Texture>(path, Application::Instance().ResType()));
		if (picture.GetTexture())
			return hasWords;
	}
	return false;
}

void FollowBanner(const BannerRow& banner)
{
	const GameInfo& info = GameInfo::Instance();
	// The time is checked at the tap, because a banner may run out while it is on show.
	if (!IsServerTimeInRange(info, GetBannerCheckTime(banner)))
		ShowToast(Text("UIBannerPopup_OutOfDate"));
	else if (auto* scene = dynamic_cast<MovesToBanner*>(&FManager::Instance()))
		scene->DirectMoveUI(banner);
}

void UIBannerSmallListSlot::UpdateSlot(const BannerRow& banner)
{
	// Only the address is kept for the later tap, so the row must outlive its use in this slot.
	_bannerData = &banner;
	const std::string_view titles[] = { banner.Desc1, banner.Desc2,
		banner.Type == eBannerType::Store_RankUp ? banner.Desc3.View() : std::string_view() };
	const bool hasWords = ShowBannerPicture(*kBannerTex, banner, eBannerResType::Lobby_S);
	for (size_t i = 0; i < kTitleList.size(); i++)
		SetLabel_IsNullOrEmpty(kTitleList[i], hasWords || i >= std::size(titles) ? std::string_view() : titles[i]);
}

void UIBannerSmallListSlot::OnClick_Banner()
{
	if (_bannerData)
		FollowBanner(*_bannerData);
}

// All of them --------------------------------------------------------------------------------------------------------

void UIBannerRollingUnit::Init(std::vector<const BannerRow*> dataList)
{
	// Compares the row pointers and their order, and has to do so before the new list is moved in.
	// An empty list never counts as the same, so it always passes through the full setup.
	const bool isSame = !dataList.empty() && dataList == _bannerDataList;
	_bannerDataList = std::move(dataList);
	const size_t count = _bannerDataList.size();
	// New slots are clones of the first, so the template must supply at least one. Slots are not
	// removed when the list shrinks; the loop below hides the surplus.
	while (kBannerSlotList.size() < count)
		kBannerSlotList.push_back(kBannerSlotList.front()->Owner().Clone().Find<UIBannerSmallListSlot>());
	while (kIndicatorList.size() < count)
		kIndicatorList.push_back(kIndicatorList.front()->Owner().Clone().Find<FIndex>());
	for (size_t i = 0; i < kBannerSlotList.size(); i++)
	{
		kBannerSlotList[i]->SetActive(i < count);
		if (i < count)
			kBannerSlotList[i]->UpdateSlot(*_bannerDataList[i]);
	}
	for (size_t i = 0; i < kIndicatorList.size(); i++)
	{
		kIndicatorList[i]->kIndex = static_cast<int>(i);
		kIndicatorList[i]->Owner().SetActive(i < count);
	}
	if (isSame) // a redraw: the banners go on as they were
		return;
	// If the fifth banner was selected (index 4) and only three are left, it starts again at 0.
	if (_selIndex >= static_cast<int>(count))
		_selIndex = 0;
	// The dots must be in place before Refresh, which copies the position of one of them.
	kGrid->Reposition();
	kIndicatorGrid->Reposition();
	kScrollView->ResetPosition();
	Carousel().Init([this](int index) { OnCenterChange(index); });
	Carousel().MoveIndex(_selIndex, true);
	Refresh();
	_timer = 0;
}

void UIBannerRollingUnit::OnCenterChange(int index)
{
	// Keeps _selIndex within the banners, since Refresh uses it as an index without a check.
	if (index >= static_cast<int>(_bannerDataList.size()))
		return;
	_selIndex = index;
	Refresh();
}

void UIBannerRollingUnit::Refresh()
{
	kSelectIndicator->SetActive(!_bannerDataList.empty());
	if (!_bannerDataList.empty())
		kSelectIndicator->SetPosition(kIndicatorList[static_cast<size_t>(_selIndex)]->Owner().Position());
}

void UIBannerRollingUnit::OnClick_Indicator(int index)
{
	// The tapped banner gets its full time before the next move.
	_timer = 0;
	Carousel().MoveIndex(index);
}

void UIBannerRollingUnit::OnFixedStep()
{
	if (_bannerDataList.empty())
		return;
	_timer += World::kFixedStep;
	// Time also runs during a drag, so once the finger lets go after the wait is over, the next
	// step moves on at once. With three banners, index 2 is followed by 0.
	if (_timer <= kNextBannerTime || kScrollView->IsDragging())
		return;
	_timer = 0;
	// The dot follows when the banner gets there.
	Carousel().MoveIndex((_selIndex + 1) % static_cast<int>(_bannerDataList.size()));
}
