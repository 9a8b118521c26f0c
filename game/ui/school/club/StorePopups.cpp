#include "game/ui/school/club/StorePopups.h"

#include "game/rules/Donation.h"
#include "game/rules/Names.h"
#include "game/rules/Pictures.h"
#include "game/rules/School.h"
#include "game/rules/Store.h"
#include "game/rules/UnLock.h"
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
	_tableData = &row;
	ShowTexture(kIconTex, GetStoreTexture(row.Icon));
	kNameLabel->SetText(Text(row.ProductName));
	kDescLabel->SetText(Text(row.ProductDesc));
	ShowPrice(*kPriceUnit, row);
	Owner().FindInTree<Button>()->SetEnabled(!IsOnlineOnly(info, row));
	kSponsorObj->SetActive(boost != nullptr);
	kNoneSponsorLabel->SetActive(!boost);
	kNowSponsorLabel->SetText(ToPrintable(GetSponsorName(info, boost, true)));
	kNextSponsorLabel->SetText(ToPrintable(GetSponsorName(info, boost, false)));
	kPurchasedLabel->SetText(GetSchoolBoostRemainString(info, boost));
}

static void ShowBoughtBoost()
{
	if (GameInfo::Instance().RewardList.empty())
		return;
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
	kBoostSlot->SetActive(!memberships.empty());
	if (!memberships.empty())
		kBoostSlot->UpdateSlot(*memberships.front());
}

// Donations -----------------------------------------------------------------------------------------------------------

void UISchoolDonationUnit::SetDonationUnit(eStoreSubType kind)
{
	const GameInfo& info = GameInfo::Instance();
	const auto series = ProductsOf(eStoreMainType::School, kind);
	SetActive(!series.empty());
	if (series.empty())
		return;
	const auto enabled = GetEnableStoreTableList(info, series);
	_storeTable = enabled.empty() ? series.back() : enabled.front();

	const std::vector<RewardData> rewards = GetDonationRewards(info, *_storeTable);
	for (size_t i = 0; i < kRewardSlotList.size(); i++)
	{
		const SchoolRewardSlot& slot = kRewardSlotList[i];
		slot.kRewardName->Owner().Parent()->SetActive(i < rewards.size());
		if (i >= rewards.size())
			continue;
		const RewardData& reward = rewards[i];
		slot.kRewardName->SetText(GetRewardName(info, reward.Type, reward.Index));
		slot.kRewardGoodsUnit->InitUnit(static_cast<int>(reward.Type), reward.Index, reward.Value);
	}

	const auto left = std::ranges::count_if(series, [&info](const StoreRow* row) { return !IsHaveStoreData(info, row->ID); });
	const bool isGold = kind == eStoreSubType::School_DonationGold;
	kRemainLabel->SetText(Text(isGold ? "School_GoldDonationCnt" : "School_GemDonationCnt", left, series.size()));
	kPriceUnit->UpdateSlot_Store(*_storeTable);
	kDonationBtn->SetActive(left > 0);
	kDonationCompleteObj->SetActive(left == 0);
}

Task UISchoolDonationUnit::Donate()
{
	const bool isBought = co_await BuyProduct_Shop(*_storeTable, 1);
	if (!isBought)
		co_return;
	const GameInfo& info = GameInfo::Instance();
	std::string thanks;
	for (const RewardData& reward : std::exchange(GameInfo::Notes().RewardList, {}))
		thanks += Format("{0}{1} +{2}", thanks.empty() ? "" : ", ", GetRewardName(info, reward.Type, reward.Index), reward.Value);
	if (!thanks.empty())
		ShowToast(thanks); // the next donation waits for no tap
}

void UISchoolDonationPopup::Renewal()
{
	kGoldUnit->SetDonationUnit(eStoreSubType::School_DonationGold);
	kCashUnit->SetDonationUnit(eStoreSubType::School_DonationCash);
}
