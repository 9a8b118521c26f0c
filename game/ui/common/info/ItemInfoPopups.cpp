/*
 * Explains items, unit pieces and simpler rewards such as goods. In UIItemInfoPopup, SetData has
 * to come first: Item, Piece and UnitOfPiece look up their rows from its type and index at each
 * call. InitComponent then settles the buttons and the list of places, and Renewal writes the
 * texts and counts. UIItemSimpleInfoPopup has no places or buttons, only a name and a description
 * chosen by type.
 */
#include "game/ui/common/info/ItemInfoPopups.h"

#include "game/base/Formats.h"
#include "game/rules/AccountOptions.h"
#include "game/rules/Goods.h"
#include "game/rules/Names.h"
#include "game/rules/Rewards.h"
#include "game/ui/common/info/RewardInfo.h"
#include "game/ui/common/info/UIItemMergePopup.h"
#include "game/ui/lobby/charge/UIAPChargePopup.h"
#include "game/ui/summon/UIRecruitPopup.h"

static const GameTable& ItemTables() { return *GameInfo::Instance().GameTable; }

void UIItemInfoPopup::SetData(eREWARDTYPE type, int rewardIndex)
{
	_rewardType = type;
	_rewardIndex = rewardIndex;
}

const ItemTbLRow* UIItemInfoPopup::Item() const
{
	// The type is checked first, because the same index can stand for something else in another
	// table.
	return _rewardType == eREWARDTYPE::ITEM ? ItemTables().FindItemTbL(_rewardIndex) : nullptr;
}

const PortalFragmentRow* UIItemInfoPopup::Piece() const
{
	return _rewardType == eREWARDTYPE::UNITFRAGMENT ? ItemTables().FindPortalFragment(_rewardIndex) : nullptr;
}

const UnitRow* UIItemInfoPopup::UnitOfPiece() const { return Piece() ? ItemTables().FindUnit(Piece()->TargetUnitID) : nullptr; }

void UIItemInfoPopup::OnAwake()
{
	// Both callbacks read the members when they are called, so InitComponent only has to refill
	// the list and refresh it.
	kFList->Connect([this] { return _acquisitionList.size(); },
		[this](UIPlaceQuickMoveSlot& row, int index) {
			const AcquisitionPlace& place = _acquisitionList[static_cast<size_t>(index)];
			row.UpdateSlot(place, _leadsToPlaces, [this](const AcquisitionPlace& chosen) {
				CloseUI();
				MoveToPlace(chosen);
			});
			// Has to follow UpdateSlot, which would write the plain name over the notice.
			if (!IsOfferedToday(GameInfo::Instance(), *place.row, _rewardType, _rewardIndex))
				row.ShowNotToday();
		});
}

void UIItemInfoPopup::InitComponent()
{
	const ItemTbLRow* item = Item();
	const bool isPiece = _rewardType == eREWARDTYPE::UNITFRAGMENT;
	// Both answers depend on the screen below, so they are taken at the start and kept for the
	// rows.
	_isShowBottomUI = OffersUse(*this);
	_leadsToPlaces = OffersPlaces(*this);
	kButtonRoot->SetActive(_isShowBottomUI);
	kRecruitBtn->SetActive(isPiece);
	kViewSpr->SetActive(isPiece);
	// Merging needs IsUse below 1 and using needs at least 1, so these two buttons never show
	// together.
	kMergeBtn->SetActive(item && item->IsUse < 1 && item->ItemReqID > 0);
	kUseItemBtn->SetActive(item && item->IsUse >= 1 && item->Type == eITEMTYPE::TicketCharge);
	// If neither an item nor a piece is found, the places are asked for with -1.
	const int places = item ? item->AcquisitionID : Piece() ? Piece()->AcquisitionID : -1;
	_acquisitionList = GetPlaces(GameInfo::Instance(), places, _rewardType, _rewardIndex);
	kNoPlaceObj->SetActive(_acquisitionList.empty());
	kFList->RefreshAllItem();
}

void UIItemInfoPopup::Renewal()
{
	const ItemTbLRow* item = Item();
	const UnitRow* unit = UnitOfPiece();
	kItemNameLabel->SetText(item ? Text(item->Name) : unit ? Text("PortalFragment_Name", Text(unit->Name)) : "");
	kItemDescLabel->SetText(item ? GetItemDesc(GameInfo::Instance(), *item)
			: unit               ? GetFragmentDesc(GameInfo::Instance(), _rewardIndex)
								 : "");
	const std::string owned = ToCount(GetHaveCount(GameInfo::Instance(), _rewardType, _rewardIndex));
	// Pieces count towards their unit: 12 owned with 50 required reads 12/50. An item shows its
	// count alone.
	kValueLabel->SetText(unit ? Format("{0}/{1}", owned, GameInfo::Instance().GameConfig.PortalFragmentReqCnt) : owned);
	kItemSlot->UpdateSlot(0, _rewardType, _rewardIndex, 0);
	// The slot needs no counter, as kValueLabel shows the count.
	kItemSlot->SetCounter(false);
	kItemSlot->SetCallBack([this](UIItemListSlot&) { OnCallBack_ItemSlot(); });
	kFList->RefreshNotMoveAllItem();
}

void UIItemInfoPopup::OnCallBack_ItemSlot()
{
	// Only a piece whose unit is found leads on. For an item the tap does nothing.
	if (const UnitRow* unit = UnitOfPiece())
		ShowRewardInfo(RewardData(eREWARDTYPE::UNIT, unit->ID, 1));
}

void UIItemInfoPopup::OnClick_Merge()
{
	CloseUI();
	// The row is looked up after closing, so CloseUI must leave the type and index alone. It can
	// be dereferenced because the button shows only when there is an item.
	Manager().ShowUI<UIItemMergePopup>([item = Item()](UIItemMergePopup& popup) { popup.SetData(*item); });
}

void UIItemInfoPopup::OnClick_RecruitBtn()
{
	CloseUI();
	Manager().ShowUI<UIRecruitPopup>([piece = _rewardIndex](UIRecruitPopup& popup) { popup.SetData(piece); });
}

void UIItemInfoPopup::OnClick_UseItem()
{
	CloseUI();
	// The popup is told only the mode, not the item. The button shows just for items of type
	// TicketCharge.
	Manager().ShowUI<UIAPChargePopup>([](UIAPChargePopup& popup) { popup.SetData(eAPChargeMode::Use); });
}

void UIItemSimpleInfoPopup::SetData(eREWARDTYPE type, int rewardIndex, float aoValue)
{
	_rewardType = type;
	_rewardIndex = rewardIndex;
	_aoValue = aoValue;
}

// The index is read differently for each type: as part of a text key (index 3 gives
// Monthly_Desc_3), as the ID of a row, or as the value of an enum. A missing row gives an empty
// text, which Renewal replaces.
std::string UIItemSimpleInfoPopup::Description() const
{
	if (_rewardType == eREWARDTYPE::MONTHLY)
		return Text("AODesc_Title_Format", Text(Format("Monthly_Desc_{0}", _rewardIndex)));
	if (_rewardType == eREWARDTYPE::C_RELATIONOPTION)
	{
		const UnitRelationRow* relation = ItemTables().FindUnitRelation(_rewardIndex);
		return relation ? Text("AODesc_Title_Format", Text(relation->AODesc)) : "";
	}
	if (_rewardType == eREWARDTYPE::ACCOUNTOPTION)
	{
		const AccountOptionRow* option = ItemTables().FindAccountOption(_rewardIndex);
		return option ? GetAccountOptionDesc(GameInfo::Instance(), *option, _aoValue) : "";
	}
	if (_rewardType == eREWARDTYPE::SCHOOL)
		return Text(Format("SCHOOLRWDTYPE_{0}_Desc", EnumText(static_cast<eSCHOOLRWDTYPE>(_rewardIndex))));
	// The types left over are looked up as goods, by type and index together.
	const GoodsRow* goods = ItemTables().FindGoods(_rewardType, _rewardIndex);
	return goods ? Text(goods->Desc) : "";
}

void UIItemSimpleInfoPopup::Renewal()
{
	kItemSlot->UpdateSlot(0, _rewardType, _rewardIndex, 0);
	kItemSlot->SetCounter(false);
	kItemSlot->SetButtonEnable(false);
	const std::string name = GetRewardName(GameInfo::Instance(), _rewardType, _rewardIndex);
	const std::string description = Description();
	// A reward without a name or a description gets a general text, so neither label stays empty.
	kTitleLabel->SetText(name.empty() ? Text("BuffInfo_Title") : name);
	kItemDescLabel->SetText(description.empty() ? Text("ReadyMsg") : description);
}
