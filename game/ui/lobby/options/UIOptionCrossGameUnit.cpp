/*
 * Fills the carousel with one slot for each store link and pays the reward of a first visit before
 * opening the store. The popup's tab check or Renewal collects the links, and RefreshCrossGameUI
 * then draws the arrows, the marker and the reward sign from _selIndex. Both the arrows and the
 * carousel's callback write that index, so it decides which link a visit opens.
 */
#include "game/ui/lobby/options/UIOptionCrossGameUnit.h"

#include "game/base/Application.h"
#include "game/core/Host.h"
#include "game/requests/AccountRequests.h"
#include "game/rules/Flags.h"
#include "game/screens/Screen.h"
#include "game/state/ServerTime.h"
#include "game/ui/common/Messages.h"
#include "game/ui/common/UIBannerRollingUnit.h"
#include "game/ui/common/rewards/UIRewardGetPopup.h"

void UICrossGameSlot::UpdateSlot(const CrossGameStoreLinkRow& link)
{
	const GameInfo& info = GameInfo::Instance();
	kDescLabel->SetText(Text(link.Desc));
	const BannerRow* banner = info.GameClientTable->FindBanner(link.BannerID);
	::SetActive(kBGTex, banner != nullptr);
	if (banner)
		ShowBannerPicture(*kBGTex, *banner, eBannerResType::Store_L);
}

// RwdFlag is an index of a bit in AccountRwdFlag, not a mask.
static bool IsRewarded(const CrossGameStoreLinkRow& link)
{
	return IsOnBitIdx(static_cast<uint32_t>(GameInfo::Instance().UserData.AccountRwdFlag), static_cast<int>(link.RwdFlag));
}

bool UIOptionCrossGameUnit::SetCrossGameLinkTable()
{
	const GameInfo& info = GameInfo::Instance();
	// Once filled, the list stays as it is, even if a link's time runs out meanwhile. An empty one
	// is searched for again on each call.
	if (_crossGameStoreTableList.empty())
		_crossGameStoreTableList = info.GameClientTable->FindAllCrossGameStoreLink([&info](const CrossGameStoreLinkRow& link) {
			return link.ServicePlatform == static_cast<int>(Application::GetStoreType()) &&
				IsServerTimeInRange(info, link.CkTimeID);
		});
	return !_crossGameStoreTableList.empty();
}

void UIOptionCrossGameUnit::Renewal()
{
	if (!SetCrossGameLinkTable())
		return;
	// The list never shrinks, so there is no spare slot to hide.
	while (kCrossListSlot.size() < _crossGameStoreTableList.size())
	{
		// The first slot and the first indicator serve as templates, so the layout must hold one
		// of each. With one slot and three links, two clones are added.
		kCrossListSlot.push_back(kCrossListSlot.front()->Owner().Clone().Find<UICrossGameSlot>());
		kCrossIndicatorObjList.push_back(&kCrossIndicatorObjList.front()->Clone());
	}
	for (size_t i = 0; i < kCrossListSlot.size(); i++)
		kCrossListSlot[i]->UpdateSlot(*_crossGameStoreTableList[i]);
	if (std::exchange(_isSetUp, true)) // a redraw leaves it where the player has turned it
		return RefreshCrossGameUI();
	// The grids are laid out before the first refresh, which reads the indicators' positions.
	kCrossGrid->Reposition();
	kCrossIndicatorGrid->Reposition();
	kCrossScrollView->ResetPosition();
	Carousel().Init([this](int index) {
		_selIndex = index;
		RefreshCrossGameUI();
	});
	Carousel().MoveIndex(_selIndex, true);
	RefreshCrossGameUI();
}

void UIOptionCrossGameUnit::RefreshCrossGameUI()
{
	const auto index = static_cast<size_t>(_selIndex);
	// An indicator's position is relative to its grid, so the grid's own is added: a grid at x 100
	// with an indicator at 40 puts the marker at 140.
	kCrossSelectIndicator->SetLocalPosition(
		kCrossIndicatorGrid->Owner().LocalPosition() + kCrossIndicatorObjList[index]->LocalPosition());
	kCrossLeftObj->SetActive(_selIndex > 0);
	kCrossRightObj->SetActive(_selIndex < LastIndex());
	kCrossRewardObj->SetActive(!IsRewarded(*_crossGameStoreTableList[index]));
}

void UIOptionCrossGameUnit::MoveBy(int step)
{
	// At index 2 of three links, a step of 1 gives 3 and is clamped back to 2.
	_selIndex = std::clamp(_selIndex + step, 0, LastIndex());
	Carousel().MoveIndex(_selIndex);
	RefreshCrossGameUI();
}

void UIOptionCrossGameUnit::OnClick_GoTo_CrossGameURL()
{
	if (_crossGameStoreTableList.empty())
		return;
	const CrossGameStoreLinkRow* link = _crossGameStoreTableList[static_cast<size_t>(_selIndex)];
	// The link is fixed when the question opens, so a later turn of the carousel can't change
	// where the answer leads.
	AskConfirm(Text("NoticeTitle"), Text("MainOption_MoveStore_Desc"), [this, link] { _visit.Start(Visit(link)); }, {});
}

Task UIOptionCrossGameUnit::Visit(const CrossGameStoreLinkRow* link)
{
	const GameInfo& info = GameInfo::Instance();
	if (!IsRewarded(*link))
	{
		// Emptied first, so that old rewards don't open the reward window after this request.
		GameInfo::Notes().RewardList.clear();
		const Reply reply = co_await Send_ReqAccountRwdTake(link->RwdFlag);
		Renewal(); // the redraw that follows the account waits until the reward's window has closed
		// A failed request ends the visit here, and the store is not opened.
		if (!reply)
			co_return;
		if (!info.RewardList.empty())
		{
			co_await FManager::Instance().ShowUI<UIRewardGetPopup>();
			co_await Until([] { return !FManager::Instance().IsActiveUI<UIRewardGetPopup>(); });
		}
	}
	const std::string address = link->StoreURL.Str();
	if (address.starts_with("https://") || address.starts_with("http://"))
		GetWorld().Get<Host>().OpenAddress(address);
	else
		Log::Error("The link to another game is no web address: " + address);
}
