/*
 * Fills the bar at the top from a table row that is chosen by screen and tab. UpdateSlot notes the
 * screen, finds the row and sets up the buttons; ChangeTab looks for another row when the tab
 * differs; both end in RefreshUI, which hands the kinds of goods in the row to the single units.
 * Each unit shows what the player has, and its tap leads to a shop, to buying tickets or to a
 * description.
 */
#include "game/ui/common/UITopBarUnit.h"

#include "engine/core/Text.h"
#include "game/rules/Goods.h"
#include "game/rules/Rewards.h"
#include "game/rules/Store.h"
#include "game/rules/UnLock.h"
#include "game/screens/FManager.h"
#include "game/state/GameInfo.h"
#include "game/ui/common/UIGoodsListPopup.h"
#include "game/ui/common/info/RewardInfo.h"
#include "game/ui/shop/Shopping.h"
#include "game/ui/shop/UIShopPopup.h"

// One currency -------------------------------------------------------------------------------------------------------

static eStoreSubType ShopOf(eGOODSTYPE type)
{
	// Goods without a shop tab of their own lead to the special one.
	switch (type)
	{
	case eGOODSTYPE::GOLD:
		return eStoreSubType::Shop_Gold;
	case eGOODSTYPE::TCOIN:
		return eStoreSubType::Shop_TCash;
	case eGOODSTYPE::CASH:
		return eStoreSubType::Shop_Cash;
	default:
		return eStoreSubType::Shop_Special;
	}
}

void UITopGoodsUnit::UpdateSlot(int productType, int productIndex, bool bPlus)
{
	_productType = static_cast<eREWARDTYPE>(productType);
	_productIndex = productIndex;
	const GameInfo& info = GameInfo::Instance();
	// For goods the plus also needs products in the matching shop, so that a tap does not lead to
	// an empty tab. Other kinds keep what the table says.
	_bPlus = bPlus && (_productType != eREWARDTYPE::GOODS || HasProducts(info, ShopOf(static_cast<eGOODSTYPE>(productIndex))));
	kPlusRoot->SetActive(_bPlus);
	kGoodsUnit->InitUnit(productType, productIndex, GetHaveCount(info, _productType, productIndex));
	SetActive(true);
}

void UITopGoodsUnit::OnClick_InfoBtn()
{
	// Tests the stored `_bPlus` and not the table, so the tap always fits the plus that is shown.
	if (!_bPlus)
		ShowRewardInfo(RewardData(_productType, _productIndex, 0));
	else if (_productType == eREWARDTYPE::TICKET)
		ShowTicketBuyPopup(static_cast<eTICKETTYPE>(_productIndex));
	else if (_productType == eREWARDTYPE::GOODS)
		FManager::Instance().ShowUI<UIShopPopup>(
			[tab = ShopOf(static_cast<eGOODSTYPE>(_productIndex))](UIShopPopup& shop) { shop.SetData(tab); });
}

// The bar ------------------------------------------------------------------------------------------------------------

void UITopBarUnit::UpdateSlot(FComponent& screen, int depth)
{
	_screen = screen.Owner().Name();
	_defaultName = screen.UIType == eUIType::Popup ? "Default" : "DefaultPanel";
	const bool hadData = _tableData != nullptr;
	// Uses the tab values of the last ChangeTab, which UpdateSlot does not reset.
	SetTableData();
	RootPanel().SetDepth(depth);
	// The bar is switched only when a row appears or disappears: it shows on gaining one and hides
	// on losing it.
	if (hadData != (_tableData != nullptr)) // else a bar that its screen has hidden would return with every new depth
		SetActive(!hadData);
	if (!_tableData)
		return;
	// This only permits the button; the row still decides whether it shows.
	SetActiveGoodsBtn(true);
	kMailBtn->SetActive(_tableData->IsMailBtn > 0);
	kOptionBtn->SetActive(_tableData->IsMenuBtn > 0);
	// The corner is the way home's, also in the lobby: each button stands in the same place on every screen.
	const bool isCornerFree = screen.kHideHomeBtn || (screen.kHideHomeUnit && _tableData->IsMenuBtn < 1);
	// The bar moves into the corner when no button stands there. A hidden home button is enough
	// for that; a hidden home unit counts only if the row has no menu button either.
	kBar->Owner().SetLocalPosition({ isCornerFree ? -24 : -90, -48, 0 });
	RefreshUI();
}

/// The row of its present tab, else the first of the screen, else that of all screens without one.
void UITopBarUnit::SetTableData()
{
	const GameClientTable& tables = *GameInfo::Instance().GameClientTable;
	_tableData = tables.FindTopState([this](const TopStateRow& row) {
		return row.Prefab == _screen && row.MainValue == _mainValue && row.SubValue == _subValue;
	});
	// The names are tried in order, and the test inside the loop keeps a row that was already
	// found from being replaced.
	for (const std::string_view name : { std::string_view(_screen), _defaultName })
		if (!_tableData)
			_tableData = tables.FindTopState([name](const TopStateRow& row) { return row.Prefab == name; });
}

void UITopBarUnit::RefreshUI()
{
	// A screen may have no row at all, and ShowGoods reads the row without asking.
	if (!_tableData)
		return;
	ShowGoods();
	kMailNotice->SetActive(GameInfo::Instance().MailMaxCount > 0);
	kBar->RepositionLater();
}

void UITopBarUnit::ShowGoods()
{
	const std::string_view kinds = _tableData->ProductType;
	// A row without kinds gets an empty list here, which hides all units below.
	const auto types = kinds.empty() ? std::vector<std::string_view>() : Split(kinds, '/');
	const auto indices = Split(_tableData->ProductIndex, '/');
	const auto pluses = Split(_tableData->IsPlus, '/');
	// Lists may be shorter than that of the kinds; what is missing counts as 0. With kinds 1/1/2,
	// indices 2/3 and pluses 1, the third unit gets index 0 and no plus.
	const auto at = [](const std::vector<std::string_view>& list, size_t i) { return i < list.size() ? ParseInt(list[i]) : 0; };
	for (size_t i = 0; i < kTopGoodsUnitList.size(); i++)
		if (i < types.size())
			kTopGoodsUnitList[i]->UpdateSlot(at(types, i), at(indices, i), at(pluses, i) > 0);
		else
			kTopGoodsUnitList[i]->SetActive(false);
}

void UITopBarUnit::PlayAnimation(bool isOpen)
{
	if (ClipPlayer* clips = Owner().Find<ClipPlayer>())
		clips->Play(isOpen ? "IN_GoodsPopup" : "OUT_GoodsPopup");
}

void UITopBarUnit::ChangeTab(int main, int sub)
{
	if (main != _mainValue || sub != _subValue)
	{
		_mainValue = main;
		_subValue = sub;
		SetTableData();
	}
	// Also when the tab is the same, so that the amounts are brought up to date.
	RefreshUI();
}

void UITopBarUnit::SetActiveGoodsBtn(bool isActive)
{
	kGoodsBtn->SetActive(isActive && _tableData && _tableData->IsGoodsBtn > 0);
	kBar->RepositionLater();
}

void UITopBarUnit::OnClick_GoodsBtn()
{
	// The button is away while the list is open and returns through the callback given to it.
	SetActiveGoodsBtn(false);
	// The bar may be gone before the list reports back, so the callback holds a Ref and tests it
	// instead of using `this`.
	FManager::Instance().ShowUI<UIGoodsListPopup>([bar = Ref(*this)](UIGoodsListPopup& list) {
		list.SetData([bar] {
			if (bar)
				bar->SetActiveGoodsBtn(true);
		});
	});
}

void UITopBarUnit::OnClick_MailBtn()
{
	// Does nothing during the tutorial, nor when the mail is already open.
	if (!IsTutorial(GameInfo::Instance()) && !FManager::Instance().IsActiveUI(eScreen::MailPopup))
		FManager::Instance().ShowUI(eScreen::MailPopup);
}

void UITopBarUnit::OnClick_OptionBtn()
{
	if (!IsTutorial(GameInfo::Instance()))
		FManager::Instance().ShowUI(eScreen::OptionPopup);
}
