/// The in-game help: a foldable list of topics at the left, the pages of one at the right.
#pragma once

#include "engine/widget/Button.h"
#include "engine/widget/Grid.h"
#include "engine/widget/Image.h"
#include "engine/widget/ScrollView.h"
#include "game/screens/FComponent.h"
#include "game/ui/slots/HoldableSlot.h"

struct GuideRow;

/// One topic: its pages in the table's order. The first names it.
struct GuideSubData
{
	const GuideRow* head;
	std::vector<const GuideRow*> pages;
};

struct GuideMainData
{
	std::vector<GuideSubData> topics; // never empty
	bool IsOpen = true;
};

class UISubGuidSlot : public FSlot
{
	FIELDS(UISubGuidSlot, kSelectObj, kNormalLabel, kSelectLabel)
	OPERATIONS(UISubGuidSlot, OnClick_Btn)

public:
	void UpdateSlot(const GuideSubData& topic, bool select, std::function<void()> callback);

private:
	void OnClick_Btn() { Notify(_callback); }

	Object* kSelectObj = nullptr;
	Label *kNormalLabel = nullptr, *kSelectLabel = nullptr;
	std::function<void()> _callback;
};

/// A group with its topics below it.
class UIGuideSlot : public FSlot
{
	FIELDS(UIGuideSlot, kMainNameLabel, kSelectMainObj, kArrowSpr, kGrid, kSubUnitList)
	OPERATIONS(UIGuideSlot, OnClick_MainBtn)

public:
	/// The group that holds the selected topic unfolds. `onFold` runs when the row's height has changed.
	void UpdateSlot(GuideMainData& group, const GuideSubData* selected, std::function<void()> onFold,
		const std::function<void(const GuideSubData&)>& onSelect);
	/// Null if the topic is another group's.
	UISubGuidSlot* GetSelectDataSubGuide(const GuideSubData* topic) const;

private:
	void SetSubUnit();
	void OnClick_MainBtn();

	Label* kMainNameLabel = nullptr;
	Object* kSelectMainObj = nullptr;
	Sprite* kArrowSpr = nullptr;
	Grid* kGrid = nullptr;
	std::vector<UISubGuidSlot*> kSubUnitList;
	GuideMainData* _mainData = nullptr;
	std::function<void()> _subOpenCallback;
};

class UIGuidePopup : public FComponent
{
	FIELDS(UIGuidePopup, kTable, kSlotList, kScrollView, kDescRoot, kEmpty, kTexture, kGuideTitleLabel, kDescTable,
		kGuideDescScroll, kGuideDescLabel, kScrollArrowObj, kPageLabel, kNextBtn, kPrevBtn)
	OPERATIONS(UIGuidePopup, SetData, OnClick_PrevBtn, OnClick_NextBtn)

public:
	/// Selects the topic about a screen, by the name of its object. Without one, the last topic stays.
	void SetData(const std::string& openPanel);

	void InitComponent() override;
	void Renewal() override;

protected:
	void OnAwake() override;
	void OnFrame() override;

private:
	void ShowPage();
	void RefreshTable();
	void FocusSelected();
	void Select(const GuideSubData& topic);
	void TurnPage(int step);
	void OnClick_PrevBtn() { TurnPage(-1); }
	void OnClick_NextBtn() { TurnPage(1); }

	Table *kTable = nullptr, *kDescTable = nullptr;
	std::vector<UIGuideSlot*> kSlotList;
	ScrollView *kScrollView = nullptr, *kGuideDescScroll = nullptr;
	Object *kDescRoot = nullptr, *kEmpty = nullptr, *kScrollArrowObj = nullptr;
	Picture* kTexture = nullptr;
	Label *kGuideTitleLabel = nullptr, *kGuideDescLabel = nullptr, *kPageLabel = nullptr;
	Button *kNextBtn = nullptr, *kPrevBtn = nullptr;
	std::vector<GuideMainData> _mainDataList; // built once: the rows point into it
	const GuideSubData* _selectSubData = nullptr;
	int _selectPage = 1;
	bool _setFocus = false;
};
