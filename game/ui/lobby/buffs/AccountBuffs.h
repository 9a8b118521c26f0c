/// The account's bonuses: the icons on the main screen, the list of running buffs, and each effect by its sources.
#pragma once

#include "engine/widget/Grid.h"
#include "game/screens/FComponent.h"
#include "game/screens/FList.h"
#include "game/state/GameInfo.h"
#include "game/state/ProgressData.h"
#include "game/state/ShopData.h"
#include "game/ui/common/widgets/StatUnits.h"

/// One running buff or monthly pass; a tap leads to it. Template: Slot/AccountBuffSlot, 44 x 44.
class UIAccountBuffSlot : public FSlot
{
	FIELDS(UIAccountBuffSlot, kIconTex)
	OPERATIONS(UIAccountBuffSlot, OnClick_Slot)

public:
	void UpdateSlot(const AccountBuffData& buff);
	void UpdateSlot(const MonthlyFeeData& pass);

private:
	void OnClick_Slot();

	Picture* kIconTex = nullptr;
	bool _isMonthly = false;
};

/// The main screen's row of them: monthly passes, then buffs.
class UIAccountBuffBar : public FUnit
{
	FIELDS(UIAccountBuffBar, kAccountBuffSlotList, kAccountLastBuffObj)

public:
	void Renewal();

private:
	void OnFrame() override;

	std::vector<UIAccountBuffSlot*> kAccountBuffSlotList;
	Object* kAccountLastBuffObj = nullptr; // there are more than fit
	float _sinceRedraw = 0;
};

class UIAccountBuffInfoListSlot : public FSlot
{
	FIELDS(UIAccountBuffInfoListSlot, kIconTex, kNameLabel, kDescLabel, kRemainTimeLabel)

public:
	void UpdateSlot(const AccountBuffData& buff);

private:
	Picture* kIconTex = nullptr;
	Label *kNameLabel = nullptr, *kDescLabel = nullptr, *kRemainTimeLabel = nullptr;
};

class UIAccountBuffInfoPopup : public FComponent
{
	FIELDS(UIAccountBuffInfoPopup, kMainFList, kEmpty)

public:
	void Renewal() override;

protected:
	void OnAwake() override;
	void OnFrame() override;

private:
	FList* kMainFList = nullptr;
	Object* kEmpty = nullptr;
	std::vector<std::shared_ptr<const AccountBuffData>> _buffList;
	float _sinceRedraw = 0;
};

/// The total of one effect; a tap unfolds what each source adds.
class UIAccountEffectSlot : public FSlot
{
	FIELDS(UIAccountEffectSlot, kNameLabel, kValueLabel, kArrowSpr, kGrid, kSubList)
	OPERATIONS(UIAccountEffectSlot, OnClick_Slot)

public:
	/// The callback runs when its height has changed.
	void UpdateSlot(const AccountEffectData& effect, std::function<void()> callback);

private:
	void Refresh();
	void OnClick_Slot();

	Label *kNameLabel = nullptr, *kValueLabel = nullptr;
	Sprite* kArrowSpr = nullptr;
	Grid* kGrid = nullptr;
	std::vector<UITwoLabelUnit*> kSubList;
	bool _isOpen = false;
	std::function<void()> _callBack;
};

class UIAccountEffectInfoPopup : public FComponent
{
	FIELDS(UIAccountEffectInfoPopup, kScrollView, kTable, kEffectSlotList, kArrow)

public:
	void InitComponent() override;
	void Renewal() override;

protected:
	void OnFrame() override;

private:
	void RefreshTable();

	ScrollView* kScrollView = nullptr;
	Table* kTable = nullptr;
	std::vector<UIAccountEffectSlot*> kEffectSlotList;
	Object* kArrow = nullptr;
};
