/// For developers: each common dialog, a long list and all languages, to look at and to play with. The scene "TestUI" opens it.
#pragma once

#include "engine/widget/DropDown.h"
#include "game/screens/FComponent.h"
#include "game/screens/FList.h"
#include "game/screens/FManager.h"
#include "game/screens/FTab.h"
#include "game/ui/common/UIBannerRollingUnit.h"
#include "game/ui/common/UIRareUnit.h"

/// Loads what the title would have, and opens no screen.
class TestStageUIManager : public FManager
{
	COMPONENT(TestStageUIManager)

public:
	Task Init() override;
};

class TestUIManager : public TestStageUIManager
{
	COMPONENT(TestUIManager)

public:
	Task Init() override;
};

class UIShowcaseListSlot : public FSlot
{
	FIELDS(UIShowcaseListSlot, kFrameSpr, kIconSpr, kNameLabel, kDescLabel, kStars)

public:
	void UpdateSlot(int index);

private:
	Sprite* kFrameSpr = nullptr;
	Sprite* kIconSpr = nullptr;
	Label* kNameLabel = nullptr;
	Label* kDescLabel = nullptr;
	UIRareUnit* kStars = nullptr;
};

class UIShowcasePopup : public FComponent
{
	FIELDS(UIShowcasePopup, kItemList, kTab, kLanguageList, kCountLabel, kBanners)
	OPERATIONS(UIShowcasePopup, OnClick_Notice, OnClick_Question, OnClick_Timer, OnClick_Toast, OnClick_Warning, OnClick_Input,
		OnClick_Error, OnClick_System, OnClick_Cover, OnClick_Guide, OnChange_Language, OnClick_Layout)

public:
	void InitComponent() override;
	void Renewal() override;
	/// The scene has nothing else, so the way back leads to the title.
	void CloseUI() override;
	bool IsBackButton() override { return false; }

protected:
	void OnAwake() override;

private:
	void OnClick_Notice();
	void OnClick_Question();
	void OnClick_Timer();
	void OnClick_Toast();
	void OnClick_Warning();
	void OnClick_Input();
	void OnClick_Error();
	void OnClick_System();
	void OnClick_Cover();
	void OnClick_Guide();
	void OnClick_Layout(int index);
	Task OnChange_Language(int index);

	FList* kItemList = nullptr;
	FTab* kTab = nullptr;
	DropDown* kLanguageList = nullptr;
	Label* kCountLabel = nullptr;
	UIBannerRollingUnit* kBanners = nullptr;
};
