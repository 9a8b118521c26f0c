/*
 * Fills the pages where members buy boosts, the membership and donations, with each page taking
 * its products from the store table. Boost rows remember their store row for the buy button, and a
 * finished purchase closes both boost pages before its rewards are shown. A donation unit works
 * out on each redraw which gifts the next tap covers and keeps them in its own list. The tap then
 * buys that list one gift at a time and thanks the player once for the sum.
 */
#include "game/ui/school/club/StorePopups.h"

#include "game/rules/Donation.h"
#include "game/rules/Goods.h"
#include "game/rules/Names.h"
#include "game/rules/Pictures.h"
#include "game/rules/School.h"
#include "game/rules/Store.h"
#include "game/rules/UnLock.h"
#include "game/screens/CommonUIManager.h"
#include "game/screens/Screen.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/school/SchoolCommon.h"
#include "game/ui/shop/Products.h"
#include "game/ui/shop/Shopping.h"

static std::vector<const StoreRow*> ProductsOf(eStoreMainType mainType, eStoreSubType subType)
{
	return GameInfo::Instance().GameTable->FindAllStore(mainType, subType);
}

// Boosts --------------------------------------------------------------------------------------------------------------

void UISchoolDepartmentBoostListSlot::UpdateSlot(const StoreRow& row)
{
	const GameInfo& info = GameInfo::Instance();
	const SchoolAccountOptionData* boost = GetSchoolAccountOption(info, GetSchoolBoostOptionID(info, row.ID));
	// The click handler reads this pointer, so the slot must be filled before it can be tapped.
	_tableData = &row;
	ShowTexture(kIconTex, GetStoreTexture(row.Icon));
	kNameLabel->SetText(Text(row.ProductName));
	kDescLabel->SetText(Text(row.ProductDesc));
	ShowPrice(*kPriceUnit, row);
	Owner().FindInTree<Button>()->SetEnabled(!IsOnlineOnly(info, row));
	kSponsorObj->SetActive(boost != nullptr);
	kNoneSponsorLabel->SetActive(!boost);
	// Boost may be null here, so the name and remaining time helpers must cope with a school that
	// has none.
	kNowSponsorLabel->SetText(ToPrintable(GetSponsorName(info, boost, true)));
	kNextSponsorLabel->SetText(ToPrintable(GetSponsorName(info, boost, false)));
	kPurchasedLabel->SetText(GetSchoolBoostRemainString(info, boost));
}

static void ShowBoughtBoost()
{
	// Without rewards on record, both pages stay open and nothing is shown.
	if (GameInfo::Instance().RewardList.empty())
		return;
	// The same row type sits on both pages, so this callback names both of them.
	FManager::Instance().HideUI(eScreen::SchoolMembershipPopup);
	FManager::Instance().HideUI(eScreen::SchoolDepartmentBoostPopup);
	ShowPurchasedRewards();
}

/// The boost itself comes with the notice to all members, before or after the purchase is answered.
void UISchoolDepartmentBoostListSlot::OnClick_Buy()
{
	if (IsCheckSchoolBoostBuy(GameInfo::Instance(), _tableData->ID))
		StartTask(ShowShopBuyPopup(*_tableData, ShowBoughtBoost));
}

void UISchoolDepartmentBoostPopup::Renewal()
{
	const auto boosts = ProductsOf(eStoreMainType::Etc, eStoreSubType::Etc_SchoolBooster);
	FillRows(kBoostSlotList, boosts.size(), [&](UISchoolDepartmentBoostListSlot& row, size_t i) { row.UpdateSlot(*boosts[i]); });
}

void UISchoolMembershipPopup::Renewal()
{
	const auto memberships = ProductsOf(eStoreMainType::Etc, eStoreSubType::Etc_SchoolMembership);
	// Only the first membership product is offered; with none on sale, the slot is hidden and left
	// unfilled.
	kBoostSlot->SetActive(!memberships.empty());
	if (!memberships.empty())
		kBoostSlot->UpdateSlot(*memberships.front());
}

// Donations -----------------------------------------------------------------------------------------------------------

/// Those that one tap gives: the next one, and whatever else is small change for the player.
static std::vector<const StoreRow*> GetNextGifts(const GameInfo& info, const std::vector<const StoreRow*>& series)
{
	constexpr int kSmallChange = 10; // times as much is left
	std::vector<const StoreRow*> gifts;
	int64_t price = 0;
	for (const StoreRow* gift : series)
	{
		// Gifts already bought add nothing to the price, so the sum covers just what this tap
		// would cost.
		if (IsHaveStoreData(info, gift->ID))
			continue;
		price += gift->PurchaseValue;
		// The first gift is taken whatever it costs. Further ones join while ten times the running
		// total is covered by what the player holds. With 5000 held and prices of 100, 200 and
		// 400, the second passes (300 × 10 = 3000) and the third stops the loop (700 × 10 = 7000),
		// leaving two gifts.
		if (!gifts.empty() && price * kSmallChange > GetHaveCount(info, gift->PurchaseType, gift->PurchaseIndex))
			break;
		gifts.push_back(gift);
	}
	return gifts;
}

/// The same things as one.
static std::vector<RewardData> SumUp(const std::vector<RewardData>& rewards)
{
	std::vector<RewardData> sums;
	for (const RewardData& reward : rewards)
	{
		// Type and index together identify a thing, and each sum stays where its thing first
		// appeared: A 5, B 1, A 3 becomes A 8, B 1.
		const auto same = std::ranges::find_if(
			sums, [&reward](const RewardData& sum) { return sum.Type == reward.Type && sum.Index == reward.Index; });
		if (same == sums.end())
			sums.push_back(reward);
		else
			same->Value += reward.Value;
	}
	return sums;
}

void UISchoolDonationUnit::SetDonationUnit(eStoreSubType kind)
{
	const GameInfo& info = GameInfo::Instance();
	const auto series = ProductsOf(eStoreMainType::School, kind);
	SetActive(!series.empty());
	if (series.empty())
		return;
	_gifts = GetNextGifts(info, series);
	kDonationBtn->SetActive(!_gifts.empty());
	kDonationCompleteObj->SetActive(_gifts.empty());
	const std::string& give = Text("UI_Donate");
	kDonateLabel->SetText(_gifts.size() > 1 ? Format("{0} ×{1}", give, _gifts.size()) : give);

	std::vector<RewardData> rewards;
	int64_t price = 0;
	// A finished series has no next gifts, so the unit then shows the rewards and the price of the
	// whole series.
	for (const StoreRow* gift : _gifts.empty() ? series : _gifts)
	{
		const std::vector<RewardData> more = GetDonationRewards(info, *gift);
		rewards.insert(rewards.end(), more.begin(), more.end());
		price += gift->PurchaseValue;
	}
	rewards = SumUp(rewards);
	for (size_t i = 0; i < kRewardSlotList.size(); i++)
	{
		const SchoolRewardSlot& slot = kRewardSlotList[i];
		// The number of slots is fixed by the layout: spare ones are hidden, and rewards beyond
		// the last slot are not shown.
		slot.kRewardName->Owner().Parent()->SetActive(i < rewards.size());
		if (i >= rewards.size())
			continue;
		const RewardData& reward = rewards[i];
		slot.kRewardName->SetText(GetRewardName(info, reward.Type, reward.Index));
		slot.kRewardGoodsUnit->InitUnit(static_cast<int>(reward.Type), reward.Index, reward.Value);
	}
	// The currency comes from the first row while the price is a sum, so the rows of one series
	// must share a currency.
	kPriceUnit->UpdateSlot(series.front()->PurchaseType, series.front()->PurchaseIndex, price);

	// Counts what is unbought in the whole series, which can be more than the next tap gives.
	const auto left = std::ranges::count_if(series, [&info](const StoreRow* row) { return !IsHaveStoreData(info, row->ID); });
	const bool isGold = kind == eStoreSubType::School_DonationGold;
	kRemainLabel->SetText(Text(isGold ? "School_GoldDonationCnt" : "School_GemDonationCnt", left, series.size()));
}

Task UISchoolDonationUnit::Donate()
{
	const GameInfo& info = GameInfo::Instance();
	// Lives in the coroutine until it ends, so the block spans all the purchases and not just one.
	const auto block = CommonUIManager::Instance().HoldBlock();
	std::vector<RewardData> received;
	for (const StoreRow* gift : std::vector(_gifts)) // each answer draws the page anew
	{
		const bool isBought = co_await BuyProduct_Shop(*gift, 1);
		// A failed purchase ends the run, but the gifts bought before it are still thanked for
		// below.
		if (!isBought)
			break;
		// Moves the rewards out and leaves the shared list empty, so they are not met there a
		// second time.
		const std::vector<RewardData> rewards = std::exchange(GameInfo::Notes().RewardList, {});
		received.insert(received.end(), rewards.begin(), rewards.end());
	}
	std::string thanks;
	for (const RewardData& reward : SumUp(received))
		thanks += Format("{0}{1} +{2}", thanks.empty() ? "" : ", ", GetRewardName(info, reward.Type, reward.Index), reward.Value);
	if (!thanks.empty())
		ShowToast(thanks); // the next donation waits for no tap
}

void UISchoolDonationPopup::Renewal()
{
	kGoldUnit->SetDonationUnit(eStoreSubType::School_DonationGold);
	kCashUnit->SetDonationUnit(eStoreSubType::School_DonationCash);
}
