/// What the player owns, at the top of a screen, with the ways to his currencies, his mail and the options. The table
/// TopState says what each screen shows there, so no screen has to know its own bar.
#pragma once

#include "engine/animation/ClipPlayer.h"
#include "engine/widget/Grid.h"
#include "game/screens/Bars.h"
#include "game/ui/common/UIGoodsUnit.h"
#include "schema/ItemEnums.h"

#include <vector>

struct TopStateRow;

/// One of them. A tap explains it, or leads to where more of it can be had.
class UITopGoodsUnit : public FUnit
{
	FIELDS(UITopGoodsUnit, kGoodsUnit, kPlusRoot)
	OPERATIONS(UITopGoodsUnit, OnClick_InfoBtn)

public:
	void UpdateSlot(int productType, int productIndex, bool bPlus);

private:
	void OnClick_InfoBtn();

	UIGoodsUnit* kGoodsUnit = nullptr;
	Object* kPlusRoot = nullptr;
	eREWARDTYPE _productType = eREWARDTYPE::NONE;
	int _productIndex = 0;
	bool _bPlus = false;
};

class UITopBarUnit : public TopBar
{
	FIELDS(UITopBarUnit, kBar, kTopGoodsUnitList, kGoodsBtn, kMailBtn, kOptionBtn, kMailNotice)
	OPERATIONS(UITopBarUnit, OnClick_GoodsBtn, OnClick_MailBtn, OnClick_OptionBtn)

public:
	void UpdateSlot(FComponent& screen, int depth) override;
	void RefreshUI() override;
	void PlayAnimation(bool isOpen) override;
	void ChangeTab(int main, int sub) override;
	void SetAlpha(float alpha) override { RootPanel().SetAlpha(alpha); }
	/// The way to the list of all currencies, where the table allows it.
	void SetActiveGoodsBtn(bool isActive);

private:
	void SetTableData();
	void ShowGoods();
	void OnClick_GoodsBtn();
	void OnClick_MailBtn();
	void OnClick_OptionBtn();
	Panel& RootPanel() const { return *Owner().Find<Panel>(); }

	Table* kBar = nullptr;
	std::vector<UITopGoodsUnit*> kTopGoodsUnitList; // from left to right
	Object* kGoodsBtn = nullptr;
	Object* kMailBtn = nullptr;
	Object* kOptionBtn = nullptr;
	Object* kMailNotice = nullptr;

	std::string _screen; // whose bar it is
	std::string_view _defaultName;
	const TopStateRow* _tableData = nullptr;
	int _mainValue = 0;
	int _subValue = 0;
};
