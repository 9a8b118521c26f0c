/*
 * Asks for a last confirmation, then sells a batch of units or of artifacts. One of the SetData
 * methods fills one list and empties the other, Renewal adds up the proceeds, and OnClick_Confirm
 * sends the request that fits _sellsUnits. The opener's callback is reached only if the reply
 * succeeds.
 */
#include "game/ui/common/info/UISellConfirmPopup.h"

#include "game/base/Formats.h"
#include "game/requests/ArtifactRequests.h"
#include "game/requests/UnitRequests.h"
#include "game/rules/Artifacts.h"
#include "game/rules/Precious.h"
#include "game/rules/UnitValues.h"
#include "game/screens/CommonUIManager.h"
#include "game/ui/common/Messages.h"
#include "game/ui/common/rewards/UIRewardGetPopup.h"
#include "game/ui/common/widgets/Fill.h"

// Holds a Ref and tests it when called, since the popup may be gone by the time the sale is
// answered.
std::function<void()> CloseAfterSale(FComponent& popup)
{
	return [popup = Ref<FComponent>(&popup)] {
		if (popup)
			popup->CloseUI();
	};
}

void UISellConfirmPopup::SetData_Unit(std::vector<UnitRef> units, std::function<void()> callback)
{
	_sellsUnits = true;
	_unitList = std::move(units);
	// Renewal adds up both lists, so units left from an earlier showing would count towards the
	// price.
	_artifactList.clear();
	_callBack = std::move(callback);
}

void UISellConfirmPopup::SetData_Artifact(std::vector<ArtifactRef> cores, std::function<void()> callback)
{
	_sellsUnits = false;
	_unitList.clear();
	_artifactList = std::move(cores);
	_callBack = std::move(callback);
}

bool UISellConfirmPopup::HasPrecious() const
{
	// The leading :: is needed, because the member of the same name hides the free function.
	return ::HasPrecious(GameInfo::Instance(), _unitList, eUnitUse::Sale) ||
		std::ranges::any_of(_artifactList, [](const ArtifactRef& core) { return IsPrecious(*core); });
}

void UISellConfirmPopup::Renewal()
{
	const GameInfo& info = GameInfo::Instance();
	int64_t gold = 0;
	for (const UnitRef& unit : _unitList)
		gold += GetUnitSellPrice(info, *unit);
	for (const ArtifactRef& core : _artifactList)
		gold += GetArtifactSellPrice(info, *core);
	const std::string verb = Text(_sellsUnits ? "UnitSell_SendHome" : "UI_Sell"); // things are sold, and pupils go home
	const std::string kind = Text(_sellsUnits ? "LobbySubMenu_Vandrel" : "UnitPanel_Equipment");
	// One of the lists is empty, so the sum is the number of things for sale: 3 units and 0
	// artifacts give 3.
	kTitleLabel->SetText(Format("{0} · {1} {2}", verb, kind, ToCount(_unitList.size() + _artifactList.size())));
	SetButtonText(*Owner().FindBelow("ConfirmBtn")->Find<Button>(), verb);
	ShowText(kWarningLabel, HasPrecious() ? Text("Popup_SellAskWarning", kind) : "");
	kGoldLabel->SetText(ToCount(gold));
	const int honor = GetUnitSellTotalHonor(info, _unitList);
	kHonorObj->SetActive(honor > 0);
	kHonorLabel->SetText(ToCount(honor));
}

Task UISellConfirmPopup::OnClick_Confirm()
{
	const auto block = CommonUIManager::Instance().HoldBlock();
	// Renewal switched this object on only for honor above 0, so its state tells which result to
	// show.
	const bool bringsHonor = kHonorObj->IsActiveSelf();
	CloseUI();
	const Request sale = _sellsUnits ? Send_ReqUnitSell(_unitList) : Send_ReqArtifactDispose(_artifactList);
	const Reply reply = co_await sale;
	if (!reply)
		co_return;
	// The reward popup empties the reward list itself when it opens; the other branch has to do so
	// by hand.
	if (bringsHonor)
		Manager().ShowUI<UIRewardGetPopup>([](UIRewardGetPopup& popup) { popup.SetData("UnitSell_SellResult"); });
	else
	{
		GameInfo::Notes().RewardList.clear(); // or the next reward popup would show this gold
		ShowToast(Text(_sellsUnits ? "UnitSell_SellResult" : "OnAck_ArtifactSellResult"));
	}
	Notify(_callBack);
}
